#include "engine/platform/NativeSdk.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Lateness.h"
#include "engine/core/MainThread.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Preferences.h"
#include "engine/platform/DeviceAccounts.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/ShortFilm.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Hashes.h"
#include "engine/text/Localization.h"

namespace {
constexpr const char* k_greetedKey = "SdkStoreGreeted";
constexpr const char* k_paidKey = "SdkPaidInMonth";
constexpr const char* k_recommendKey = "SdkPersonalRecommend";
constexpr double k_lateness = 4;  // seconds

using Arguments = std::vector<Json>;

struct State {
    Map<std::string, NativeSdk::Listener> listeners;
    Map<std::string, std::string> switches{{"sign-in", "success"},     {"ads", "off"},  {"store", "on"},
                                           {"play-time", "unlimited"}, {"exit", "off"}, {"update", "off"},
                                           {"channel", "local"}};
    bool didAskForAccount = false;
    int nextAnswer = 0;      // the earliest frame for the next answer
    bool isSandbox = false;  // payments are only tests

    static State& Get() { return Static<State>(); }
    static bool Is(std::string_view name, std::string_view value) { return Get().switches.At(name) == value; }
};

void Tell(std::string kind, std::string callback, std::vector<std::string> texts = {}) {
    NativeSdk::Report(std::move(kind), std::move(callback), std::move(texts));
}

Task<std::string> SignedInAccount() {
    const DeviceAccounts::Account* account = DeviceAccounts::Current();
    // The game also asks when it starts, when the player hasn't asked for anything yet.
    bool isPlayersWish = std::exchange(State::Get().didAskForAccount, true);
    if (!account && isPlayersWish) account = co_await DeviceAccounts::Choose();
    if (!account) co_return "";
    Json answer;
    for (const char* name : {"uid", "openId", "unionId"}) answer.Set(name, account->id);
    answer.Set("idToken", account->secret);
    answer.Set("accessToken", NewGuid());
    co_return answer.Text();
}

Task<> SignIn(std::string kind) {
    if (State::Is("sign-in", "cancel")) co_return Tell(kind, "onCancel");
    if (State::Is("sign-in", "failure")) co_return Tell(kind, "onFailure", {"the sign-in was switched off"});
    try {
        std::string account = co_await SignedInAccount();
        account.empty() ? Tell(kind, "onCancel") : Tell(kind, "onSuccess", {account});
    } catch (const Error& error) {  // the file with the accounts can't be read, or written
        Tell(kind, "onFailure", {error.what()});
    }
}

void SignOut(const Arguments&) {
    try {
        DeviceAccounts::SignOut();
        Tell("SetSignOut", "onSuccess");
    } catch (const Error& error) {
        Tell("SetSignOut", "onFailure", {error.what()});
    }
}

std::string PlayTime() {
    if (State::Is("play-time", "over")) return R"({"isVerifySuccess":false,"state":3})";
    if (State::Is("play-time", "unnamed")) return R"({"isVerifySuccess":false,"state":5})";
    return "";  // the player has no restrictions
}
/// Accepts any name, and stores none.
bool ConfirmRealName(const Arguments& arguments) {
    if (arguments.at(0).AsText().empty() || arguments.at(1).AsText().empty()) return false;
    NativeSdk::Switch("play-time", "left");
    return true;
}

// ---- The store, in which everything is free ----

std::string StoreText(const char* name) {
    return Localization::Get(std::string("Device/Store_") + name);
}

void TellProducts(const Arguments& arguments) {
    const char* kind = "SetQueryProductInfo";
    if (State::Is("store", "abroad")) return Tell(kind, "onAreaNotSupported");
    if (State::Is("store", "off")) return Tell(kind, "onFailure", {"this device has no store"});
    Json products = Json::MakeArray();
    for (const Json& id : Json::Parse(arguments.at(0).AsText()).Items())
        products.Add(Json::MakeObject({{"id", id}, {"price", 0}, {"priceStr", StoreText("Free")}}));
    Tell(kind, "onSuccess", {products.Text()});
}

// Paid products stay with the player's account until the game confirms delivery, even after a crash.
Json AllPurchases() {
    std::string text = Preferences::GetText(NativeSdk::k_payments);
    return text.empty() ? Json::MakeArray() : Json::Parse(text);
}
bool KeepPurchases(const Json& purchases) {
    Preferences::SetText(NativeSdk::k_payments, purchases.Text());
    return Preferences::Save();
}
Json PurchasesOf(bool isPlayer) {
    const DeviceAccounts::Account* account = DeviceAccounts::Current();
    Json owned = AllPurchases();
    std::erase_if(owned.Items(), [&](const Json& each) {
        return (account && each["account"].AsText() == account->id) != isPlayer;
    });
    return owned;
}
Json OwnedPurchases() {
    return PurchasesOf(true);
}
bool IsOwned(const Json& product) {
    for (const Json& each : OwnedPurchases().Items())
        if (each["productId"] == product) return true;
    return false;
}

void TellOwnedPurchases(const Arguments&) {
    const char* kind = "SetQueryOwnedPurchase";
    State::Is("store", "off") ? Tell(kind, "onFailure", {"this device has no store"})
                              : Tell(kind, "onSuccess", {OwnedPurchases().Text()});
}

/// There is nothing to decide: says once that no money is needed.
Task<> Pay(Json product, Json price, Json name, Json payload) {
    const char* kind = "SetPay";
    const std::string& id = product.AsText();
    if (State::Is("store", "off")) co_return Tell(kind, "onPayFailure", {id, "this device has no store"});
    if (State::Is("store", "failure")) co_return Tell(kind, "onPayFailure", {id, "the payment failed"});
    if (State::Is("store", "limit"))
        co_return Tell(
            kind, "onPayLimit",
            {id, Json::MakeObject(
                     {{"status", false}, {"title", StoreText("Limit")}, {"desc", StoreText("Limit_Text")}})
                     .Text()});
    const DeviceAccounts::Account* account = DeviceAccounts::Current();
    if (!account) co_return Tell(kind, "onPayFailure", {id, "nobody is signed in"});
    if (IsOwned(product)) co_return Tell(kind, "onHaveUnconsumedProducts");
    Json payment;
    std::string order = NewGuid();
    payment.Set("account", account->id);
    Tell(kind, "onCreateOrderId", {order});
    if (State::Is("store", "cancel")) co_return Tell(kind, "onPayCancel", {id});
    if (Preferences::GetText(k_greetedKey).empty()) {
        ShowNativeToast(StoreText("Greeting"));
        Preferences::SetText(k_greetedKey, "yes");
    }
    payment.Set("orderId", order);
    payment.Set("payOrderId", "pay-" + order);
    payment.Set("productId", product);
    payment.Set("price", price.AsInt());
    payment.Set("productName", name);
    payment.Set("devPayload", payload);
    payment.Set("purchaseTime", DateTime::UtcNow().ToUnixMilliseconds());
    payment.Set("purchaseToken", NewGuid());
    const Json before = AllPurchases();
    Json all = before;
    all.Add(payment);
    if (!KeepPurchases(all)) {  // it would be lost when the game ends
        KeepPurchases(before);
        co_return Tell(kind, "onPayFailure", {id, "the payment can't be stored"});
    }
    if (State::Is("store", "lost")) co_return;
    if (State::Is("store", "late")) co_await DelayUnscaled(k_lateness);
    Tell(kind, "onPayComplete", {id, payment.Text()});
    if (State::Is("store", "twice")) Tell(kind, "onPayComplete", {id, payment.Text()});
    Tell(kind, "onPaySuccess", {id});
}

void Consume(const Arguments& arguments) {
    Json all = AllPurchases();
    std::erase_if(all.Items(), [&](const Json& each) { return each["orderId"] == arguments.at(0); });
    KeepPurchases(all);
}

/// The limit for young players is per month.
int ThisMonth() {
    DateTime now = DateTime::UtcNow();
    return now.Year() * 12 + now.Month();
}
int64_t PaidThisMonth() {
    Json paid = Json::Parse(Preferences::GetText(k_paidKey, "{}"));
    return paid["month"] == Json(ThisMonth()) ? paid["amount"].AsInt() : 0;
}
void AddPaid(int64_t amount) {
    Json paid = Json::MakeObject({{"month", ThisMonth()}, {"amount", PaidThisMonth() + amount}});
    Preferences::SetText(k_paidKey, paid.Text());
    Preferences::SaveSoon();
}

/// An advert without a reward, so there is nothing to ask.
Task<> ShowPlainAd(std::string kind) {
    if (State::Is("ads", "off") || State::Is("ads", "failure"))
        co_return Tell(kind, "onFailed", {"there is no film"});
    Tell(kind, "onShow");
    if (State::Is("ads", "silent")) co_return;
    if (!State::Is("ads", "ask")) co_await PlayShortFilm();
    Tell(kind, "onClosed");
}

/// The player may skip it, and then gets nothing.
Task<> ShowAd() {
    const std::string kind = "SetRewardAdCallback";
    if (State::Is("ads", "off") || State::Is("ads", "failure")) {
        Tell(kind, "onFailed", {"there is no film"});
        co_return;
    }
    Tell(kind, "onShow");
    if (State::Is("ads", "silent")) co_return;
    if (State::Is("ads", "ask")) {
        if (co_await NativeDialog::Show("提示", "测试视频广告", "播放成功", "播放失败"))
            Tell(kind, "onRewarded");
    } else if (co_await NativeDialog::Show("A short film", "Watch it for a reward?", "Watch", "Not now")) {
        co_await PlayShortFilm();
        Tell(kind, "onRewarded");
    }
    Tell(kind, "onClosed");
}

/// The methods that do something or ask for something.
const Map<std::string, void (*)(const Arguments&)>& Actions() {
    static const Map<std::string, void (*)(const Arguments&)> actions{
        {"InitSDK", [](const Arguments&) { Tell("SetInitSDK", "onSuccess"); }},
        {"SignIn", [](const Arguments&) { SignIn("SetSignIn").Forget(); }},
        {"SilentSignIn", [](const Arguments&) { SignIn("SetSilentSignIn").Forget(); }},
        {"SignOut", SignOut},
        {"QueryProductInfo", TellProducts},
        {"QueryOwnedPurchase", TellOwnedPurchases},
        {"StartOnlineServices",
         [](const Arguments&) {
             if (State::Is("store", "off")) throw InvalidOperation("this device has no store");
         }},
        {"Pay",
         [](const Arguments& arguments) {
             Pay(arguments.at(0), arguments.at(1), arguments.at(2), arguments.at(4)).Forget();
         }},
        {"ConsumeOwnedPurchase", Consume},
        {"SetSandbox", [](const Arguments& arguments) { State::Get().isSandbox = arguments.at(0).AsBool(); }},
        {"ShowRewardAd", [](const Arguments&) { ShowAd().Forget(); }},
        {"ShowNativeAd", [](const Arguments&) { ShowPlainAd("SetNativeAdCallback").Forget(); }},
        {"ShowInterstitialAd", [](const Arguments&) { ShowPlainAd("SetInterstitialAdCallback").Forget(); }},
        {"ShowToast", [](const Arguments& arguments) { ShowNativeToast(arguments.at(0).AsText()); }},
        {"CancelAuthorization", [](const Arguments&) { Tell("SetCancelAuthorization", "onSuccess"); }},
        {"SetPersonalRecommend",
         [](const Arguments& arguments) {
             Preferences::SetInt(k_recommendKey, arguments.at(0).AsBool());
             Tell("SetPersonalRecommendCallback", "onSuccess");
         }},
        {"AddPayAmountMonth", [](const Arguments& arguments) { AddPaid(arguments.at(0).AsInt()); }},
        {"RedPayAmountMonth", [](const Arguments& arguments) { AddPaid(-arguments.at(0).AsInt()); }},
        {"ExitGame", [](const Arguments&) { Tell("SetExitGame", State::Get().switches.At("exit")); }},
        {"JumpToUpdateGame", [](const Arguments&) { ShowNativeToast(StoreText("Update")); }},
    };
    return actions;
}

/// Methods that only return something, or have no effect.
const Map<std::string, Json>& Answers() {
    static const Map<std::string, Json> answers = [] {
        Map<std::string, Json> all{{"IsQueryProductInfoFromSdkServer", true}};
        for (const char* no : {"IsEnablePayOrder", "IsChannelDebug", "HasMoreGame", "IsBlack", "IsAbroad"})
            all.Add(no, false);
        for (const char* silent : {"SetDebug", "SetChannelDebug", "SetUserId", "ShowMoreGame", "SetPayType",
                                   "DisableExit", "SubmitPolicyGrantResult"})
            all.Add(silent, {});
        return all;
    }();
    return answers;
}
}  // namespace

Json NativeSdk::Call(std::string_view method, const std::vector<Json>& arguments) {
    if (method == "GetChannelName") return State::Get().switches.At("channel");
    if (method == "IsSandbox") return State::Get().isSandbox;
    if (method == "IsLoadedVideoAd") return !State::Is("ads", "off");
    if (method == "IsSupportAntiAddiction") return !State::Is("play-time", "unlimited");
    if (method == "QueryAntiAddictionInfo") return PlayTime();
    if (method == "QueryPayAmountMonth") return PaidThisMonth();
    if (method == "GetPersonalRecommend") return Preferences::GetInt(k_recommendKey) == 1;
    if (method == "HasExit") return !State::Is("exit", "off");
    if (method == "HasJumpToUpdateGame") return !State::Is("update", "off");
    if (method == "ConfirmRealName") return ConfirmRealName(arguments);
    if (auto action = Actions().Find(method)) {
        (*action)(arguments);
        return {};
    }
    if (const Json* answer = Answers().Find(method)) return *answer;
    throw InvalidOperation("the SDK has no method " + std::string(method));
}

std::string NativeSdk::PaymentsOfOthers() {
    return PurchasesOf(false).Text();
}

void NativeSdk::SetListener(std::string_view kind, Listener listener) {
    State::Get().listeners.Set(std::string(kind), std::move(listener));
}

namespace {
/// Late answers arrive in the order of their requests.
Task<> Hear(std::string kind, std::string callback, std::vector<std::string> texts) {
    int& next = State::Get().nextAnswer;
    next = std::max(next, Time::FrameNumber() + background::DrawLateness());
    if (int frames = next - Time::FrameNumber()) co_await Frames(frames);
    NativeSdk::Listener listener = State::Get().listeners.Get(kind);
    listener(callback, texts);
}
}  // namespace

void NativeSdk::Report(std::string kind, std::string callback, std::vector<std::string> texts) {
    mainthread::Post([=] { Hear(kind, callback, texts).Forget(); });
}

void NativeSdk::Switch(std::string_view name, std::string_view value) {
    State::Get().switches.At(name) = value;
}
