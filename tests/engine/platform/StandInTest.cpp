#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/core/Json.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/DeviceAccounts.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "engine/platform/Purchasing.h"

namespace {
struct Bridge : Object {
    std::string said;
    std::vector<std::string> texts;
    void Hear(const std::string& callback, const std::vector<std::string>& heard) {
        said += callback + " ";
        if (!heard.empty()) texts = heard;
    }
};

struct Sdk : testing::Test {
    Shared<Bridge> bridge = Make<Bridge>();

    void SetUp() override {
        for (const char* kind :
             {"SetInitSDK", "SetSilentSignIn", "SetPay", "SetQueryOwnedPurchase", "SetRewardAdCallback"})
            NativeSdk::SetListener(kind, {Ref<Bridge>(bridge), &Bridge::Hear});
    }
    std::string After(std::string_view method, std::vector<Json> arguments = {}) {
        bridge->said.clear();
        NativeSdk::Call(method, arguments);
        EXPECT_EQ(bridge->said, "");  // never inside the call
        RunFrame();
        return bridge->said;
    }
};

/// Accepts every payment and remembers its calls.
struct Cashier : PaymentStore {
    Ref<Purchasing> purchasing;
    std::string said;
    std::vector<StoreOffer> offers{{"store.egg", "1 €", "Egg", "", "EUR", Decimal(1)}};

    void Initialize(Ref<Purchasing> given) override { purchasing = given; }
    void RetrieveProducts(const std::vector<StoreProduct>& products) override {
        said += "asked for " + std::to_string(products.size()) + " ";
        purchasing->OnProductsRetrieved(offers);
    }
    void Purchase(const StoreProduct& product, const std::string& payload) override {
        purchasing->OnPurchaseSucceeded(product.storeId, "{\"p\":1}", payload);
    }
    void FinishTransaction(const StoreProduct& product, const std::string& transaction) override {
        said += "finished " + product.id + " " + transaction + " ";
    }
};

struct Shop : Object, PurchaseListener {
    std::string said;
    std::vector<StoreItem> paid;

    void OnInitialized(Purchasing&) override { said += "ready "; }
    void OnInitializeFailed(StoreSetupFailure reason, const std::string&) override {
        said += EnumText(reason) + " ";
    }
    bool ProcessPurchase(const StoreItem& item) override {
        paid.push_back(item);
        return item.transactionId == "instant";
    }
    void OnPurchaseFailed(const StoreItem& item, const PurchaseFailure& failure) override {
        said += item.product.id + " " + EnumText(failure.reason) + " ";
    }
};
}  // namespace

TEST_F(Sdk, SignsInALocalAccount) {
    EXPECT_EQ(NativeSdk::Call("GetChannelName").AsText(), "local");
    EXPECT_EQ(NativeSdk::Call("IsSupportAntiAddiction"), Json(false));
    EXPECT_THROW(NativeSdk::Call("FlyToTheMoon"), InvalidOperation);
    EXPECT_EQ(After("InitSDK"), "onSuccess ");
    EXPECT_EQ(After("SilentSignIn"), "onSuccess ");
    std::string account = Json::Parse(bridge->texts[0])["openId"].AsText();
    EXPECT_FALSE(account.empty());
    ResetStatics();  // as after a restart
    SetUp();
    After("SilentSignIn");
    EXPECT_EQ(Json::Parse(bridge->texts[0])["openId"].AsText(), account);
    NativeSdk::Switch("sign-in", "cancel");
    EXPECT_EQ(After("SilentSignIn"), "onCancel ");
    EXPECT_THROW(NativeSdk::Switch("weather", "fine"), RangeError);
}

TEST_F(Sdk, OffersTheAccountsOfMergedFolders) {
    ASSERT_TRUE(DeviceAccounts::Current());
    const std::string folder = Files::Join(Places::Data(), "1000000001");
    Files::MakeFolder(folder);
    Files::Write(Files::Join(folder, DeviceAccounts::k_file),
                 R"({"accounts":[{"id":"other device","secret":"x"}],"current":0})");
    Task<const DeviceAccounts::Account*> choice = DeviceAccounts::Choose();
    NativeDialog::Answer(false);  // not as this device's first player
    RunFrame();
    NativeDialog::Answer(true);
    RunFrame();
    ASSERT_TRUE(choice.IsDone());
    EXPECT_EQ(choice.Result()->id, "other device");
}

TEST_F(Sdk, OnlyTheLastListenerHearsTheAnswer) {
    auto second = Make<Bridge>();
    NativeSdk::Call("InitSDK");
    NativeSdk::SetListener("SetInitSDK", {Ref<Bridge>(second), &Bridge::Hear});
    RunFrame();
    EXPECT_EQ(bridge->said + "|" + second->said, "|onSuccess ");
}

TEST_F(Sdk, APaymentIsReportedUntilItIsConsumed) {
    const std::vector<Json> egg{"egg", 0.0, "Egg", "", "x"};
    NativeSdk::Switch("store", "off");
    EXPECT_EQ(After("Pay", egg), "onPayFailure ");
    NativeSdk::Switch("store", "cancel");
    EXPECT_EQ(After("Pay", egg), "onCreateOrderId onPayCancel ");
    NativeSdk::Switch("store", "on");
    EXPECT_EQ(After("Pay", egg), "onCreateOrderId onPayComplete onPaySuccess ");
    ResetEngine();  // as after a restart
    SetUp();
    EXPECT_EQ(After("Pay", egg), "onHaveUnconsumedProducts ");
    EXPECT_EQ(After("QueryOwnedPurchase"), "onSuccess ");
    Json owned = Json::Parse(bridge->texts[0]);
    ASSERT_EQ(owned.Count(), 1);
    EXPECT_EQ(owned[0]["productId"].AsText(), "egg");

    DeviceAccounts::SignOut();
    After("QueryOwnedPurchase");
    EXPECT_EQ(bridge->texts[0], "[]");  // it belongs to nobody else
    NativeSdk::Call("ConsumeOwnedPurchase", {owned[0]["orderId"], ""});
    EXPECT_EQ(Preferences::GetText("SdkOwnedPurchases"), "[]");
}

TEST_F(Sdk, AFilmIsRewardedOnlyIfItWasWatched) {
    EXPECT_EQ(NativeSdk::Call("IsLoadedVideoAd"), Json(false));
    EXPECT_EQ(After("ShowRewardAd"), "onFailed ");
    NativeSdk::Switch("ads", "on");
    EXPECT_EQ(After("ShowRewardAd"), "onShow ");
    NativeDialog::Answer(false);
    RunFrame();
    EXPECT_EQ(bridge->said, "onShow onClosed ");
    After("ShowRewardAd");
    NativeDialog::Answer(true);
    for (int i = 0; i < 290; ++i) RunFrame();
    EXPECT_EQ(bridge->said, "onShow ");
    for (int i = 0; i < 20; ++i) RunFrame();
    EXPECT_EQ(bridge->said, "onShow onRewarded onClosed ");
}

TEST_F(Sdk, AnswersEveryRequest) {
    for (const char* kind : {"SetExitGame", "SetCancelAuthorization", "SetPersonalRecommendCallback",
                             "SetNativeAdCallback", "SetInterstitialAdCallback"})
        NativeSdk::SetListener(kind, {Ref<Bridge>(bridge), &Bridge::Hear});
    struct Case {
        const char *name, *value;  // a switch
        const char* method;
        std::vector<Json> arguments;
        const char* said;
        const char* question;  // and how to answer it
        Json answer;
    };
    for (const Case& each :
         {Case{"exit", "off", "DisableExit", {true}, "", "HasExit", false},
          {"exit", "onExit", "ExitGame", {}, "onExit ", "HasExit", true},
          {"exit", "onCancel", "ExitGame", {}, "onCancel ", "HasExit", true},
          {"update", "off", "SetDebug", {true}, "", "HasJumpToUpdateGame", false},
          {"update", "on", "JumpToUpdateGame", {}, "", "HasJumpToUpdateGame", true},
          {"ads", "off", "ShowNativeAd", {}, "onFailed ", "IsLoadedVideoAd", false},
          {"ads", "ask", "ShowNativeAd", {}, "onShow onClosed ", "IsLoadedVideoAd", true},
          {"ads", "silent", "ShowInterstitialAd", {}, "onShow ", "IsLoadedVideoAd", true},
          {"ads", "on", "CancelAuthorization", {}, "onSuccess ", "IsSandbox", false},
          {"ads", "on", "SetPersonalRecommend", {true}, "onSuccess ", "GetPersonalRecommend", true},
          {"ads", "on", "SetPersonalRecommend", {false}, "onSuccess ", "GetPersonalRecommend", false},
          {"ads", "on", "AddPayAmountMonth", {30}, "", "QueryPayAmountMonth", 30},
          {"ads", "on", "AddPayAmountMonth", {12}, "", "QueryPayAmountMonth", 42},
          {"ads", "on", "RedPayAmountMonth", {40}, "", "QueryPayAmountMonth", 2}}) {
        NativeSdk::Switch(each.name, each.value);
        EXPECT_EQ(After(each.method, each.arguments), each.said) << each.method;
        EXPECT_EQ(NativeSdk::Call(each.question), each.answer) << each.method;
    }
    Preferences::SetText("SdkPaidInMonth", R"({"month":24300,"amount":9})");
    EXPECT_EQ(NativeSdk::Call("QueryPayAmountMonth"), Json(0)) << "the stored month is long over";
}

TEST(Purchases, StayOpenUntilTheGoodsAreDelivered) {
    auto cashier = Make<Cashier>();
    auto shop = Make<Shop>();
    std::vector<StoreProduct> catalogue{{"Egg", "store.egg"}, {"Nest", "store.nest"}};
    auto purchasing = Make<Purchasing>("Fen", cashier, catalogue, Ref<PurchaseListener>(shop.Get()));
    purchasing->Initialize();
    EXPECT_EQ(shop->said, "ready ");
    EXPECT_EQ(purchasing->ById("Egg")->offer.priceText, "1 €");
    purchasing->Buy("Nest", "");
    purchasing->Buy("Dragon", "");
    EXPECT_EQ(shop->said, "ready Nest ProductUnavailable  ProductUnavailable ");

    purchasing->Buy("Egg", "first");
    purchasing->Buy("Egg", "second");
    purchasing->Buy("Egg", "instant");
    EXPECT_EQ(cashier->said, "asked for 2 finished Egg instant ");
    EXPECT_EQ(shop->paid[0].receipt, R"({"Store":"Fen","TransactionID":"first","Payload":"{\"p\":1}"})");
    purchasing->Confirm(shop->paid[1]);
    purchasing->Confirm(shop->paid[1]);
    EXPECT_EQ(cashier->said, "asked for 2 finished Egg instant finished Egg second ");
    EXPECT_TRUE(purchasing->Extension<Cashier>());
    EXPECT_FALSE(purchasing->Extension<Shop>());
}

TEST(Purchases, AStoreWithoutProductsIsAFailure) {
    auto cashier = Make<Cashier>();
    cashier->offers.clear();
    auto shop = Make<Shop>();
    Make<Purchasing>("Fen", cashier, std::vector<StoreProduct>{{"Egg", "store.egg"}},
                     Ref<PurchaseListener>(shop.Get()))
        ->Initialize();
    EXPECT_EQ(shop->said, "NoProductsAvailable ");
}
