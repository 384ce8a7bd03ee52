#include "commerce/offers/ServerTimedBundleMgr.h"

#include <algorithm>

#include "board/camera/CameraManager.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/app/SROptions.h"
#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Waits.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/SaveLoad.h"
#include "save/store/IPersistencyService.h"

using Mgr = ServerTimedBundleMgr;

namespace {
struct State : Object {
    // Bundles on offer, and those that only need delivering: bought, or ended.
    List<Mgr::Bundle> serverBundleDefinitions, serverBundleDefinitionsForDeliver;
    Event<> onChange;
};
State& S() {
    struct Holder {
        Shared<State> state = Make<State>();
    };
    return *Static<Holder>().state;
}

std::string BoughtKey(const ServerBundleDefinition& bundle) {
    return Mgr::k_bought + bundle.Id;
}
void Tell(const std::string& text) {
    LoggerManager::Logger().Debug(text, LoggerManager::NetWorkEventID);
}

bool IsOffered(const ServerBundleDefinition& bundle) {
    Ptr<PremiumCurrencyPackDefinition> pack = PremiumCurrencyPackDefinition::Find(bundle.IapId);
    return !ZoServices::GetDB().GetBool(BoughtKey(bundle)) && !bundle.IsEnded() && pack &&
           pack->updatedWithRemote &&
           std::ranges::all_of(bundle.RewardItems, [](const ZoEventRewardItem& item) {
               return bool(MatchObjectDefinition::Find(item.PrefabName));
           });
}

Mgr::Bundle FindBundleById(const std::string& iapId) {
    for (const auto* list : {&S().serverBundleDefinitions, &S().serverBundleDefinitionsForDeliver})
        for (const Mgr::Bundle& bundle : *list)
            if (bundle->IapId == iapId) return bundle;
    return nullptr;
}

void Add(ServerBundleDefinition definition) {
    auto bundle = std::make_shared<const ServerBundleDefinition>(std::move(definition));
    (IsOffered(*bundle) ? S().serverBundleDefinitions : S().serverBundleDefinitionsForDeliver).Add(bundle);
}

/// The board stands still while the player looks at what they got.
Task<> LookAtOnceThere(Ref<DrawnObject> orb) {
    co_await Until({orb, [=] { return orb->Idle(); }});
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(orb, true);
}

bool DeliverBundle(const Mgr::Bundle& bundle) {
    bool isDone = true;
    try {
        List<std::string> rewards = bundle->Rewards();
        if (Game::InAHomeArea() && !Game::S().IsChangingScenes) {
            Mgr::DropRewardsInsideOrb(rewards, CreateReason::BuyTimeLimitOffer);
            Tell("[家园]发放限时礼包奖励" + bundle->Id);
        } else {
            for (const std::string& name : rewards)
                SaveLoad::AddItemToSavedBringHomeRewards(name, BringHomeType::Purchase,
                                                         CreateReason::BuyTimeLimitOffer);
            Tell("[非家园]发放限时礼包奖励" + bundle->Id + " 到 带回家园的奖励");
        }
    } catch (...) {
        isDone = false;
        Tell("发放限时礼包奖励" + bundle->Id + "失败" + CurrentErrorText());
    }
    if (!bundle->IsStart()) return isDone;  // the player had paid for the last one at this price
    ZoServices::GetDB().SetBool(BoughtKey(*bundle), true, true);
    if (S().serverBundleDefinitions.Remove(bundle)) S().serverBundleDefinitionsForDeliver.Add(bundle);
    S().onChange.CallEach("OnServerBundleChanged");
    return isDone;
}
}  // namespace

// ---- A bundle ----

bool ServerBundleDefinition::IsStart() const {
    return ZoServices::Now() >= StartTime;
}
bool ServerBundleDefinition::IsEnded() const {
    return SecondsLeft() <= 0 || SROptions::S().ServerTimedBundleTimeout;
}
double ServerBundleDefinition::SecondsLeft() const {
    return double(EndTime - ZoServices::Now());
}
List<std::string> ServerBundleDefinition::Rewards() const {
    List<std::string> names;
    for (const ZoEventRewardItem& item : RewardItems)
        for (int i = 0; i < item.Amount; ++i) names.Add(item.PrefabName);
    return names;
}
void ServerBundleDefinition::Describe(Fields<ServerBundleDefinition>& fields) {
    using T = ServerBundleDefinition;
    fields.Add<&T::Id>().Add<&T::DiscountOff>().Add<&T::IapId>();
    fields.Add<&T::RewardItems>().Add<&T::StartTime>().Add<&T::EndTime>();
    fields.Add<&T::PngUrl>().Add<&T::SpriteName>().Add<&T::PrefabName>();
}

// ---- Those of the server ----

const List<Mgr::Bundle>& Mgr::Bundles() {
    return S().serverBundleDefinitions;
}
bool Mgr::AreOver() {
    for (const auto* list : {&S().serverBundleDefinitions, &S().serverBundleDefinitionsForDeliver})
        for (const Bundle& bundle : *list)
            if (!bundle->IsEnded()) return false;
    return true;
}
Event<>& Mgr::OnChange() {
    return S().onChange;
}

Task<> Mgr::RequestData() {
    std::optional<std::string> text = co_await Utils::RequestTimeBundleDefinition();
    State& state = S();
    state.serverBundleDefinitions.Clear();
    state.serverBundleDefinitionsForDeliver.Clear();
    using Answer = std::vector<ServerBundleDefinition>;
    for (ServerBundleDefinition& each : FromJsonText<Answer>(text.value_or("[]")).value_or(Answer()))
        Add(std::move(each));
    state.onChange.CallEach("OnServerBundleChanged");
}

void Mgr::OnPurchase(const std::string& iapId) {
    for (const Bundle& bundle : List<Bundle>(Bundles()))
        if (bundle->IapId == iapId) {
            DeliverBundle(bundle);
            return;
        }
    Tell("error:未找到限时礼包奖励" + iapId);
}
void Mgr::AddTestBundle() {
    constexpr const char* k_product = "timelimit_offer_2";
    if (!Game::IsLoaded() || FindBundleById(k_product)) return;
    ServerBundleDefinition bundle{.Id = "TestTimedOffer1", .IapId = k_product, .DiscountOff = "60%"};
    bundle.RewardItems = {{.PrefabName = "Chest_3"}, {.PrefabName = "Life_Orb_3"}};
    bundle.StartTime = ZoServices::Now();
    bundle.EndTime = bundle.StartTime + 24 * 3600;
    bundle.SpriteName = "icons/icon_gift";
    bundle.PrefabName = "Chest_3";
    Add(std::move(bundle));
    S().onChange.CallEach("OnServerBundleChanged");
}
Task<> Mgr::RemoveAllSavedData() {
    if (!Game::IsLoaded()) co_return;
    for (const auto* list : {&S().serverBundleDefinitions, &S().serverBundleDefinitionsForDeliver})
        for (const Bundle& bundle : *list) {
            ZoServices::GetDB().Remove(BoughtKey(*bundle));
            ZoServices::GetDB().Remove(k_presented + bundle->Id);
        }
    ZoServices::GetDB().PersistData();
    co_await RequestData();
}

Task<bool> Mgr::PurchaseAsync(std::string iapId) {
    if (!FindBundleById(iapId)) co_await RequestData();
    Bundle bundle = FindBundleById(iapId);
    if (!bundle) co_return false;
    co_return DeliverBundle(bundle);
}

void Mgr::DropRewardsInsideOrb(const List<std::string>& prefabNames, CreateReason reason) {
    List<std::string> known;  // otherwise an empty bubble would fill itself
    for (const std::string& name : prefabNames)
        if (MatchObjectDefinition::Find(name)) known.Add(name);
    if (known.IsEmpty()) throw InvalidOperation("there is nothing in the bundle");
    Ref<DrawnObject> orb = Level::CreateLootOrb(known, reason);
    orb->SetRootPosition(Game::GetRewardPosition());
    orb->CustomLootBundle()->IsLevelReward = true;
    orb->SetLabel("Script/EventTimedBundle_OrbRewardsLabel");
    Level::DropLevelLootOrb(orb);
    LookAtOnceThere(orb).Forget();
}
