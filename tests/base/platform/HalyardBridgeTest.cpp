#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Shared.h"
#include "engine/platform/NativeSdk.h"
#include "platform/sdk/IHalyardCombine.h"

namespace {
std::string Said(const std::string& text) {
    return text;
}
std::string Said(const std::optional<AuthAccountInfo>& account) {
    return account ? account->openId : "none";
}
std::string Said(const std::optional<PayCompleteInfo>& payment) {
    return payment ? payment->orderId : "none";
}
std::string Said(const std::optional<PayLimitInfo>& limit) {
    return limit ? limit->title : "none";
}
template <class T>
std::string Said(const std::optional<std::vector<T>>& list) {
    return list ? std::to_string(list->size()) : "none";
}

struct HalyardSdk : testing::Test {
    /// Any callback: it records its name and arguments.
    struct Noted {
        HalyardSdk* test;
        std::string name;
        template <class... Args>
        operator Callback<void(Args...)>() const {
            return {test->owner.Get(), [test = test, name = name](Args... args) {
                        test->heard += name;
                        ((test->heard += " " + Said(args)), ...);
                        test->heard += "\n";
                    }};
        }
    };
    void SetUp() override {
        const char* kind = "";
        auto on = [&](const char* callback) { return Noted{this, std::string(kind) + "." + callback}; };
        kind = "SetReportErrorInfoCallback";
        sdk.SetReportErrorInfoCallback({on("onError")});
        kind = "SetInitSDK";
        sdk.SetInitSDK({on("onSuccess"), on("onExit"), on("onFailure"), on("onNetworkError")});
        kind = "SetAccountChangedCallback";
        sdk.SetAccountChangedCallback({on("onAccountChanged"), on("onAccountLogout")});
        kind = "SetSignIn";
        sdk.SetSignIn({on("onSuccess"), on("onFailure"), on("onCancel")});
        kind = "SetSilentSignIn";
        sdk.SetSilentSignIn({{on("onSuccess"), on("onFailure"), on("onCancel")}});
        kind = "SetSignOut";
        sdk.SetSignOut({on("onSuccess"), on("onFailure")});
        kind = "SetCancelAuthorization";
        sdk.SetCancelAuthorization({{on("onSuccess"), on("onFailure")}});
        kind = "SetAntiAddictionDurationLimit";
        sdk.SetAntiAddictionDurationLimit({on("onDurationLimit")});
        kind = "SetExitGame";
        sdk.SetExitGame({on("onExit"), on("onCancel")});
        kind = "SetPay";
        sdk.SetPay({on("onCreateOrderId"), on("onPayComplete"), on("onPaySuccess"), on("onPayFailure"),
                    on("onHaveUnconsumedProducts"), on("onPayCancel"), on("onPayLimit")});
        kind = "SetQueryProductInfo";
        sdk.SetQueryProductInfo({on("onSuccess"), on("onFailure"), on("onAreaNotSupported")});
        kind = "SetQueryOwnedPurchase";
        sdk.SetQueryOwnedPurchase({on("onSuccess"), on("onFailure")});
        kind = "SetPersonalRecommendCallback";
        sdk.SetPersonalRecommendCallback({on("onSuccess"), on("onNextActivation"), on("onFailure")});
        kind = "SetRewardAdCallback";
        sdk.SetRewardAdCallback({on("onRewarded"), on("onFailed"), on("onShow"), on("onClosed")});
        kind = "SetNativeAdCallback";
        sdk.SetNativeAdCallback({{on("onShow"), on("onFailed"), on("onClicked"), on("onClosed")}});
        kind = "SetInterstitialAdCallback";
        sdk.SetInterstitialAdCallback({on("onShow"), on("onFailed"), on("onClicked"), on("onClosed")});
    }
    std::string Hear() {
        heard.clear();
        RunFrame();
        return heard;
    }

    IHalyardCombine& sdk = HalyardBridge::Instance();
    Shared<Object> owner = Make<Object>();
    std::string heard;
};
}  // namespace

TEST_F(HalyardSdk, EveryEventHasACallback) {
    const struct {
        const char *kind, *callback;
        std::vector<std::string> texts;
        const char* heard;
    } cases[] = {
        {"SetReportErrorInfoCallback", "onError", {"store", "shut"}, " store shut"},
        {"SetInitSDK", "onExit", {}, ""},
        {"SetInitSDK", "onFailure", {"old"}, " old"},
        {"SetInitSDK", "onNetworkError", {}, ""},
        {"SetAccountChangedCallback", "onAccountChanged", {R"({"openId": "ann"})"}, " ann"},
        {"SetAccountChangedCallback", "onAccountLogout", {}, ""},
        {"SetSignIn", "onSuccess", {R"({"openId": "ann"})"}, " ann"},
        {"SetSilentSignIn", "onSuccess", {""}, " none"},
        {"SetSignOut", "onFailure", {"busy"}, " busy"},
        {"SetCancelAuthorization", "onFailure", {"busy"}, " busy"},
        {"SetAntiAddictionDurationLimit", "onDurationLimit", {}, ""},
        {"SetExitGame", "onCancel", {}, ""},
        {"SetPay", "onCreateOrderId", {"o7"}, " o7"},
        {"SetPay", "onPayComplete", {"egg", R"({"orderId": "o7"})"}, " egg o7"},
        {"SetPay", "onPaySuccess", {"egg"}, " egg"},
        {"SetPay", "onHaveUnconsumedProducts", {}, ""},
        {"SetPay", "onPayCancel", {"egg"}, " egg"},
        {"SetPay", "onPayLimit", {"egg", R"({"title": "Enough"})"}, " egg Enough"},
        {"SetPay", "onPayLimit", {"egg", ""}, " egg none"},
        {"SetQueryProductInfo", "onFailure", {"shut"}, " shut"},
        {"SetQueryProductInfo", "onAreaNotSupported", {}, ""},
        {"SetQueryOwnedPurchase", "onSuccess", {R"([{"orderId": "o7"}])"}, " 1"},
        {"SetQueryOwnedPurchase", "onSuccess", {""}, " none"},
        {"SetQueryOwnedPurchase", "onFailure", {"shut"}, " shut"},
        {"SetPersonalRecommendCallback", "onNextActivation", {}, ""},
        {"SetPersonalRecommendCallback", "onFailure", {"busy"}, " busy"},
        {"SetRewardAdCallback", "onRewarded", {}, ""},
        {"SetRewardAdCallback", "onClosed", {}, ""},
        {"SetNativeAdCallback", "onFailed", {"none left"}, " none left"},
        {"SetInterstitialAdCallback", "onClicked", {}, ""},
        {"SetInterstitialAdCallback", "onClosed", {}, ""},
    };
    for (const auto& each : cases) {
        NativeSdk::Report(each.kind, each.callback, each.texts);
        EXPECT_EQ(Hear(), std::string(each.kind) + "." + each.callback + each.heard + "\n");
    }
}

TEST_F(HalyardSdk, ReportsTheResultOfEachRequest) {
    const struct {
        const char *name, *value;  // a switch
        void (*ask)(IHalyardCombine&);
        const char* heard;
    } cases[] = {
        {"store", "on", [](auto& sdk) { sdk.InitSDK(); }, "SetInitSDK.onSuccess\n"},
        {"sign-in", "cancel", [](auto& sdk) { sdk.SignIn(); }, "SetSignIn.onCancel\n"},
        {"sign-in", "cancel", [](auto& sdk) { sdk.SilentSignIn(); }, "SetSilentSignIn.onCancel\n"},
        {"store", "on", [](auto& sdk) { sdk.SignOut(); }, "SetSignOut.onSuccess\n"},
        {"store", "on", [](auto& sdk) { sdk.CancelAuthorization(); }, "SetCancelAuthorization.onSuccess\n"},
        {"exit", "onExit", [](auto& sdk) { sdk.ExitGame(); }, "SetExitGame.onExit\n"},
        {"store", "on", [](auto& sdk) { sdk.QueryProductInfo({}); }, "SetQueryProductInfo.onSuccess 0\n"},
        {"store", "on",
         [](auto& sdk) {
             sdk.QueryProductInfo({"egg", "nest"});
         },
         "SetQueryProductInfo.onSuccess 2\n"},
        {"store", "on", [](auto& sdk) { sdk.QueryOwnedPurchase(); }, "SetQueryOwnedPurchase.onSuccess 0\n"},
        {"store", "failure", [](auto& sdk) { sdk.Pay("egg", 1.5f, "Egg", "An egg", "me"); },
         "SetPay.onPayFailure egg the payment failed\n"},
        {"ads", "silent", [](auto& sdk) { sdk.ShowRewardAd(); }, "SetRewardAdCallback.onShow\n"},
        {"ads", "silent", [](auto& sdk) { sdk.ShowNativeAd(); }, "SetNativeAdCallback.onShow\n"},
        {"ads", "silent", [](auto& sdk) { sdk.ShowInterstitialAd(); }, "SetInterstitialAdCallback.onShow\n"},
        {"ads", "on", [](auto& sdk) { sdk.SetPersonalRecommend(true); },
         "SetPersonalRecommendCallback.onSuccess\n"},
    };
    for (const auto& each : cases) {
        NativeSdk::Switch(each.name, each.value);
        each.ask(sdk);
        EXPECT_EQ(Hear(), each.heard);
    }
    LogCapture log;
    sdk.ShowToast("Good evening");
    EXPECT_TRUE(log.Has("Good evening"));
    // Calls that have no callback: the SDK handles them.
    sdk.SetDebug(true);
    sdk.SetChannelDebug(true);
    sdk.SetUserId("ann");
    sdk.SetPayType(1);
    sdk.ConsumeOwnedPurchase("o7", "");
    sdk.ShowMoreGame();
    sdk.JumpToUpdateGame();
    sdk.DisableExit(true);
}

TEST_F(HalyardSdk, AnswersQueriesImmediately) {
    using Sdk = IHalyardCombine;
    for (auto question : {&Sdk::IsEnablePayOrder, &Sdk::IsChannelDebug, &Sdk::IsSandbox, &Sdk::HasMoreGame,
                          &Sdk::IsBlack, &Sdk::IsAbroad, &Sdk::IsSupportAntiAddiction, &Sdk::HasExit,
                          &Sdk::HasJumpToUpdateGame, &Sdk::IsLoadedRewardAdAd, &Sdk::GetPersonalRecommend})
        EXPECT_FALSE((sdk.*question)());
    EXPECT_TRUE(sdk.IsQueryProductInfoFromSdkServer());
    EXPECT_EQ(sdk.GetChannelName(), "local");
    EXPECT_TRUE(sdk.QueryAntiAddictionInfo().isVerifySuccess) << "nothing is known about the player";

    for (auto [name, value] :
         {std::pair("ads", "on"), {"exit", "onExit"}, {"update", "on"}, {"play-time", "over"}})
        NativeSdk::Switch(name, value);
    sdk.SetSandbox(true);
    sdk.SetPersonalRecommend(true);
    for (auto question : {&Sdk::IsSandbox, &Sdk::IsSupportAntiAddiction, &Sdk::HasExit,
                          &Sdk::HasJumpToUpdateGame, &Sdk::IsLoadedRewardAdAd, &Sdk::GetPersonalRecommend})
        EXPECT_TRUE((sdk.*question)());
    EXPECT_FALSE(sdk.QueryAntiAddictionInfo().isVerifySuccess);
    EXPECT_TRUE(sdk.ConfirmRealName("Ann", "7"));
    EXPECT_TRUE(sdk.QueryAntiAddictionInfo().isVerifySuccess);
    sdk.AddPayAmountMonth(30);
    sdk.RedPayAmountMonth(12);
    EXPECT_EQ(sdk.QueryPayAmountMonth(), 18);
}
