#include <tuple>

#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/platform/NativeSdk.h"
#include "platform/sdk/IHalyardCombine.h"

namespace {
constexpr const char* TAG = "HalyardCombine";
constexpr const char* VER = "1.2.0";

/// The SDK's name for a callback, and its receiver.
template <class Holder, class... Args>
struct Route {
    const char* name;
    Callback<void(Args...)> Holder::*delegate;
};
template <class Holder, class... Args>
constexpr Route<Holder, Args...> On(const char* name, Callback<void(Args...)> Holder::*delegate) {
    return {name, delegate};
}

// The callbacks for each kind of message.
constexpr auto RoutesOf(const ReportErrorInfoCallback*) {
    return std::tuple(On("onError", &ReportErrorInfoCallback::OnErrorCallback));
}
constexpr auto RoutesOf(const InitSDKCallback*) {
    using T = InitSDKCallback;
    return std::tuple(On("onSuccess", &T::OnSuccessCallback), On("onExit", &T::OnExitCallback),
                      On("onNetworkError", &T::OnNetworkErrorCallback),
                      On("onFailure", &T::OnFailedCallback));
}
constexpr auto RoutesOf(const AccountChangedCallback*) {
    using T = AccountChangedCallback;
    return std::tuple(On("onAccountChanged", &T::OnAccountChangedCallback),
                      On("onAccountLogout", &T::OnAccountLogoutCallback));
}
constexpr auto RoutesOf(const SignInCallback*) {
    using T = SignInCallback;
    return std::tuple(On("onSuccess", &T::OnSuccessCallback), On("onFailure", &T::OnFailedCallback),
                      On("onCancel", &T::OnCancelCallback));
}
constexpr auto RoutesOf(const SignOutCallback*) {
    using T = SignOutCallback;
    return std::tuple(On("onSuccess", &T::OnSuccessCallback), On("onFailure", &T::OnFailedCallback));
}
constexpr auto RoutesOf(const DurationLimitCallback*) {
    return std::tuple(On("onDurationLimit", &DurationLimitCallback::OnDurationLimitCallback));
}
constexpr auto RoutesOf(const ExitCallback*) {
    using T = ExitCallback;
    return std::tuple(On("onExit", &T::OnExitCallback), On("onCancel", &T::OnCancelCallback));
}
constexpr auto RoutesOf(const PayCallback*) {
    using T = PayCallback;
    return std::tuple(
        On("onCreateOrderId", &T::OnCreateOrderIdCallback), On("onPayComplete", &T::OnPayCompleteCallback),
        On("onPaySuccess", &T::OnPaySuccessCallback), On("onPayFailure", &T::OnPayFailedCallback),
        On("onHaveUnconsumedProducts", &T::OnHaveUnconsumedProductsCallback),
        On("onPayCancel", &T::OnPayCancelCallback), On("onPayLimit", &T::OnPayLimitCallback));
}
constexpr auto RoutesOf(const QueryProductInfoCallback*) {
    using T = QueryProductInfoCallback;
    return std::tuple(On("onSuccess", &T::OnSuccessCallback), On("onFailure", &T::OnFailedCallback),
                      On("onAreaNotSupported", &T::OnAreaNotSupported));
}
constexpr auto RoutesOf(const QueryOwnedPurchasesCallback*) {
    using T = QueryOwnedPurchasesCallback;
    return std::tuple(On("onSuccess", &T::OnSuccessCallback), On("onFailure", &T::OnFailedCallback));
}
constexpr auto RoutesOf(const PersonalRecommendCallback*) {
    using T = PersonalRecommendCallback;
    return std::tuple(On("onSuccess", &T::OnSuccessCallback),
                      On("onNextActivation", &T::OnNextActivationCallback),
                      On("onFailure", &T::OnFailureCallback));
}
constexpr auto RoutesOf(const InterstitialAdCallback*) {
    using T = InterstitialAdCallback;
    return std::tuple(On("onShow", &T::OnShowCallback), On("onFailed", &T::OnFailedCallback),
                      On("onClicked", &T::OnClickedCallback), On("onClosed", &T::OnClosedCallback));
}
constexpr auto RoutesOf(const RewardAdCallback*) {
    using T = RewardAdCallback;
    return std::tuple(On("onShow", &T::OnShowCallback), On("onFailed", &T::OnFailedCallback),
                      On("onClosed", &T::OnClosedCallback), On("onRewarded", &T::OnRewardedCallback));
}

/// Records come as JSON.
template <class T>
T Read(const std::string& text) {
    if constexpr (std::is_same_v<T, std::string>) {
        return text;
    } else {
        T record;
        if (text.empty()) return record;
        record = FromJsonText<typename T::value_type>(text);
        if (!record) LogError("the SDK's answer can't be read");  // it may hold secrets
        return record;
    }
}

using Texts = std::vector<std::string>;

template <class Holder, class... Args, size_t... I>
void Call(const Holder& holder, const Route<Holder, Args...>& route, const Texts& texts,
          std::index_sequence<I...>) {
    const Callback<void(Args...)>& delegate = holder.*route.delegate;
    if (delegate) delegate(Read<Args>(I < texts.size() ? texts[I] : "")...);
}

template <class Holder>
void Dispatch(const Holder& holder, const std::string& callback, const Texts& texts) {
    std::apply(
        [&](const auto&... route) {
            auto tryOne = [&]<class H, class... Args>(const Route<H, Args...>& each) {
                if (callback != each.name) return;
                Call<H, Args...>(holder, each, texts, std::index_sequence_for<Args...>());
            };
            (tryOne(route), ...);
        },
        RoutesOf(&holder));
}

/// Passes calls to the device, and its messages to the registered receivers.
class HalyardCombine final : public Object, public IHalyardCombine {
public:
    std::string GetChannelName() override { return Ask("GetChannelName").AsText(); }
    bool IsEnablePayOrder() override { return Is("IsEnablePayOrder"); }
    bool IsChannelDebug() override { return Is("IsChannelDebug"); }
    bool IsSandbox() override { return Is("IsSandbox"); }
    void SetDebug(bool debug) override { Ask("SetDebug", debug); }
    void SetSandbox(bool sandbox) override { Ask("SetSandbox", sandbox); }
    void SetChannelDebug(bool debug) override { Ask("SetChannelDebug", debug); }
    void SetReportErrorInfoCallback(ReportErrorInfoCallback callback) override {
        Register("SetReportErrorInfoCallback", std::move(callback));
    }

    void SetInitSDK(InitSDKCallback callback) override { Register("SetInitSDK", std::move(callback)); }
    void InitSDK() override {
        LogInfo(std::string("[") + TAG + "]: ver= " + VER);
        Ask("InitSDK");
    }

    void SetAccountChangedCallback(AccountChangedCallback callback) override {
        Register("SetAccountChangedCallback", std::move(callback));
    }
    void SetUserId(const std::string& userId) override { Ask("SetUserId", userId); }
    void SetSignIn(SignInCallback callback) override { Register("SetSignIn", std::move(callback)); }
    void SignIn() override { Ask("SignIn"); }
    void SetSilentSignIn(SilentSignInCallback callback) override {
        Register("SetSilentSignIn", std::move(callback));
    }
    void SilentSignIn() override { Ask("SilentSignIn"); }
    void SetSignOut(SignOutCallback callback) override { Register("SetSignOut", std::move(callback)); }
    void SignOut() override { Ask("SignOut"); }
    void SetCancelAuthorization(CancelAuthorizationCallback callback) override {
        Register("SetCancelAuthorization", std::move(callback));
    }
    void CancelAuthorization() override { Ask("CancelAuthorization"); }

    bool IsSupportAntiAddiction() override { return Is("IsSupportAntiAddiction"); }
    AntiAddictionInfo QueryAntiAddictionInfo() override {
        std::string text = Ask("QueryAntiAddictionInfo").AsText();
        if (text.empty()) return {};
        auto info = FromJsonText<AntiAddictionInfo>(text);
        if (!info) throw InvalidOperation("the SDK's answer can't be read: " + text);
        return *info;
    }
    bool ConfirmRealName(const std::string& name, const std::string& idNumber) override {
        return Ask("ConfirmRealName", name, idNumber).AsBool();
    }
    void SetAntiAddictionDurationLimit(DurationLimitCallback callback) override {
        Register("SetAntiAddictionDurationLimit", std::move(callback));
    }
    void AddPayAmountMonth(int64_t price) override { Ask("AddPayAmountMonth", price); }
    void RedPayAmountMonth(int64_t price) override { Ask("RedPayAmountMonth", price); }
    int64_t QueryPayAmountMonth() override { return Ask("QueryPayAmountMonth").AsInt(); }

    void SetExitGame(ExitCallback callback) override { Register("SetExitGame", std::move(callback)); }
    void ExitGame() override { Ask("ExitGame"); }
    bool HasExit() override { return Is("HasExit"); }
    bool HasMoreGame() override { return Is("HasMoreGame"); }
    void ShowMoreGame() override { Ask("ShowMoreGame"); }
    bool HasJumpToUpdateGame() override { return Is("HasJumpToUpdateGame"); }
    void JumpToUpdateGame() override { Ask("JumpToUpdateGame"); }

    void SetPayType(int type) override { Ask("SetPayType", type); }
    void SetPay(PayCallback callback) override { Register("SetPay", std::move(callback)); }
    void Pay(const std::string& id, float price, const std::string& itemName, const std::string& desc,
             const std::string& devPayload) override {
        Ask("Pay", id, price, itemName, desc, devPayload);
    }
    bool IsQueryProductInfoFromSdkServer() override { return Is("IsQueryProductInfoFromSdkServer"); }
    void SetQueryProductInfo(QueryProductInfoCallback callback) override {
        Register("SetQueryProductInfo", std::move(callback));
    }
    void QueryProductInfo(const std::vector<std::string>& productIds) override {
        Ask("QueryProductInfo", ToJson(productIds).Text());
    }
    void SetQueryOwnedPurchase(QueryOwnedPurchasesCallback callback) override {
        Register("SetQueryOwnedPurchase", std::move(callback));
    }
    void QueryOwnedPurchase() override { Ask("QueryOwnedPurchase"); }
    void ConsumeOwnedPurchase(const std::string& cpOrderId, const std::string& iapData) override {
        Ask("ConsumeOwnedPurchase", cpOrderId, iapData);
    }

    bool IsBlack() override { return Is("IsBlack"); }
    bool IsAbroad() override { return Is("IsAbroad"); }
    bool IsLoadedRewardAdAd() override { return Is("IsLoadedVideoAd"); }
    bool GetPersonalRecommend() override { return Is("GetPersonalRecommend"); }
    void SetPersonalRecommendCallback(PersonalRecommendCallback callback) override {
        Register("SetPersonalRecommendCallback", std::move(callback));
    }
    void SetPersonalRecommend(bool flag) override { Ask("SetPersonalRecommend", flag); }
    void SetRewardAdCallback(RewardAdCallback callback) override {
        Register("SetRewardAdCallback", std::move(callback));
    }
    void ShowRewardAd() override { Ask("ShowRewardAd"); }
    void SetNativeAdCallback(NativeAdCallback callback) override {
        Register("SetNativeAdCallback", std::move(callback));
    }
    void ShowNativeAd() override { Ask("ShowNativeAd"); }
    void SetInterstitialAdCallback(InterstitialAdCallback callback) override {
        Register("SetInterstitialAdCallback", std::move(callback));
    }
    void ShowInterstitialAd() override { Ask("ShowInterstitialAd"); }

    void DisableExit(bool bo) override { Ask("DisableExit", bo); }
    void ShowToast(const std::string& msg) override { Ask("ShowToast", msg); }

private:
    template <class... Args>
    static Json Ask(const char* method, const Args&... arguments) {
        return NativeSdk::Call(method, {Json(arguments)...});
    }
    static bool Is(const char* method) { return Ask(method).AsBool(); }
    template <class Holder>
    void Register(const char* kind, Holder holder) {
        NativeSdk::SetListener(kind, {this, [=](const std::string& callback, const Texts& texts) {
                                          Dispatch(holder, callback, texts);
                                      }});
    }
};
}  // namespace

IHalyardCombine& HalyardBridge::Instance() {
    return Static<HalyardCombine>();
}
