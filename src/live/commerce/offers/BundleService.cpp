#include "commerce/offers/BundleService.h"

#include <fmt/format.h>

#include <algorithm>

#include "commerce/offers/OfferChests.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "data/ContentForms.h"
#include "data/FCConsts.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Resources.h"
#include "foundation/ITimerService.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/IPersistencyService.h"
#include "services/GameStatsService.h"
#include "sound/AudioManager.h"

using enum BundlePurchaseType;

namespace {
constexpr const char* k_campStars = "hometotalstar";

/// Extra offers from a package, added to those below.
struct BundleSettings {
    static constexpr const char* k_name = "config/Bundles";
    struct Offer {
        std::string ID;
        std::vector<ObjectName> Items;
        BundlePurchaseType PurchaseType{};
        int GemCost = 0, ExpireSeconds = 0;

        static void Describe(Fields<Offer>& fields) {
            fields.Add<&Offer::ID>().Add<&Offer::Items>().Add<&Offer::PurchaseType>();
            fields.Add<&Offer::GemCost>().Add<&Offer::ExpireSeconds>();
        }
    };
    std::vector<Offer> Bundles;

    static void Describe(Fields<BundleSettings>& fields) { fields.Add<&BundleSettings::Bundles>(); }
};

BundleStatus StoredStatus(const std::string& id) {
    return BundleStatus(ZoServices::GetDB().GetInt(FCConsts::PERSISTENCY_KEY__BUNDLE_STATUS_KEY_PREFIX + id,
                                                   int(BundleStatus::ACTIVE)));
}

/// Whether the game has its chest, and something to put into it.
bool CanBeOffered(const IBundleService::BundleData& bundle) {
    auto isKnown = [](const std::string& name) { return bool(MatchObjectDefinition::Find(name)); };
    return isKnown(bundle.InGameItemID) &&
           std::ranges::any_of(bundle.BundleItems, isKnown, &BundleItem::BundleItemID);
}
/// Also checks bubbles, which hold things that found no room.
bool IsInCamp(const std::string& chest) {
    return std::ranges::any_of(
        DrawnObject::GetAllDrawnObjects().Items(), [&](const Ref<DrawnObject>& object) {
            return object->PrefabName == chest ||
                   (object->HasCustomLoot() && object->CustomLootBundle()->GetPrefabNameAtIndex(0) == chest);
        });
}
}  // namespace

IBundleService& ZoServices::GetBundleService() {
    return ServiceLocator::Instance().GetService<IBundleService>();
}

void BundleService::Register() {
    RegisterSettings<BundleSettings>(BundleSettings::k_name);
}

void BundleService::Start() {
    RefreshBundleData();
    ZoServices::GetGameStatsService().TrackStat(k_campStars, {this, &BundleService::OnStat});
}

// ---- The bundles ----

void BundleService::RefreshBundleData() {
    m_bundles.Clear();
    m_statuses.Clear();
    Items starterPack{{"Dragon_Crimson_Nest", 2}, {"GoldStorage_5", 1}, {"Dragon_Pegasus_Nest", 3}};
    starterPack.push_back({"Premium_2_Root", BundleItemType::GEM, 250});
    AddBundle({FCConsts::BUNDLE__STARTER_PACK__ID, starterPack, IAP, 0, 86400});
    AddBundle({FCConsts::BUNDLE__STARTER_PACK_EXPIRED__ID,
               Items{{"Bones 1", 4}, {"NullSkull1", 1}, {"NullSkull2", 1}}});
    AddBundle({FCConsts::BUNDLE__STARTER_PACK_GOLDCHEST__ID, Items{{"Magic_Coin_4_Root", 1},
                                                                   {"Dragon_Pegasus_0", 1},
                                                                   {"Dragon_Grass_Chest", 1},
                                                                   {"Gold_Vault_1", 1}}});
    AddTimedBundle(FCConsts::BUNDLE__TIMED_BUNDLE_1__ID, 1200, 10,
                   {{"Dreamflower_5", 1},
                    {"Dragon_Grass_Nest", 4},
                    {"Dragon_Butterfly_1_Root", 1},
                    {"MonsterHouse_4", 1}},
                   GEM, 100);
    AddTimedBundle(
        FCConsts::BUNDLE__TIMED_BUNDLE_2__ID, 3600, 25,
        {{"Green_Tree_4", 1}, {"Dragon_Green_Nest", 6}, {"Dragon_Pegasus_1_Root", 1}, {"ChestOfStones_1", 1}},
        GEM, 250);
    AddTimedBundle(FCConsts::BUNDLE__TIMED_BUNDLE_3__ID, 900, 40,
                   {{"PileOfRiches_2", 1},
                    {"Dragon_Crimson_Nest", 4},
                    {"Dragon_Butterfly_1_Root", 1},
                    {"GoldStorage_5", 1}},
                   GEM, 150);
    AddTimedBundle(
        FCConsts::BUNDLE__TIMED_BUNDLE_4__ID, 540, 62,
        {{"Dragon_Moon_0", 3}, {"Dragon_Rock_Nest", 4}, {"Dragon_Pegasus_1_Root", 1}, {"StoneStorage_5", 1}},
        GEM, 150);
    AddTimedBundle(FCConsts::BUNDLE__TIMED_BUNDLE_5__ID, 2700, 95,
                   {{"Dragon_Skeleton_0", 3},
                    {"Dragon_Spotted_Nest", 4},
                    {"Dragon_Butterfly_2_Root", 1},
                    {"CloudyMountain_1", 1}},
                   GEM, 250);
    AddTimedBundle(
        FCConsts::BUNDLE__TIMED_BUNDLE_6__ID, 7200, 130,
        {{"Dragon_Wood_0", 3}, {"Dragon_Sharp_Nest", 4}, {"Dragon_Pegasus_1_Root", 1}, {"Idol_Kattryx", 4}},
        GEM, 150);
    AddTimedBundle(FCConsts::BUNDLE__TIMED_BUNDLE_7__ID, 660, 148,
                   {{"Dragon_Nature_0", 5},
                    {"Dragon_Tribal_Nest", 4},
                    {"Dragon_MidasDuck_2_Root", 1},
                    {"Idol_Gromblin", 4}},
                   GEM, 300);
    AddTimedBundle(FCConsts::BUNDLE__TIMED_BUNDLE_8__ID, 1500, 176,
                   {{"Dragon_Sun_0", 3},
                    {"Dragon_Cosmos_Nest", 5},
                    {"Dragon_MidasDuck_2_Root", 1},
                    {"Mystery_Egg_1_Nest", 3}},
                   GEM, 250);
    const Items ice{
        {"Dragon_Ice_0", 3}, {"Dragon_Sentinal_Nest", 1}, {"Dragon_Life_2_Root", 1}, {"Fallen_Star_4", 1}};
    AddTimedBundle(FCConsts::BUNDLE__TIMED_BUNDLE_9__ID, 12000, 201, ice, GEM, 400);
    AddManuallyTriggeredBundle(FCConsts::BUNDLE__TIMED_REMOTE_TEST_ID, 120000, ice, GEM, 150);
    AddManuallyTriggeredBundle("baby_dragons_3", 259200,
                               {{"Dragon_AfterLife_1_Root", 1},
                                {"Dragon_AfterLife_2_Root", 1},
                                {"Dragon_Alien_1_Root", 1},
                                {"Dragon_Aqua_1_Root", 1},
                                {"Dragon_Asian_1_Root", 1},
                                {"Dragon_Aurora_1_Root", 1},
                                {"Dragon_Basket_1_Root", 1},
                                {"Dragon_Beach_1_Root", 1},
                                {"Dragon_Beach_T2_1_Root", 1},
                                {"Dragon_Beast_1_Root", 1}},
                               IAP);

    auto settings = Resources::LoadSettings<BundleSettings>(BundleSettings::k_name);
    for (const BundleSettings::Offer& offer : settings.value_or(BundleSettings()).Bundles) {
        Items items;
        for (const std::string& name : offer.Items) items.push_back({name});
        AddManuallyTriggeredBundle(offer.ID, offer.ExpireSeconds, items, offer.PurchaseType, offer.GemCost);
    }
}

void BundleService::AddTimedBundle(const std::string& id, int seconds, int starsToSpawn, Items items,
                                   BundlePurchaseType purchaseType, int gemCost) {
    AddBundle(
        {LowerCase(id),
         std::move(items),
         purchaseType,
         gemCost,
         seconds,
         id,
         BundleType::ENABLE_BY_RULE,
         {BundleEnableAction::FALL_FROM_SKY, BundleEnableRuleType::CAMP_STARS, k_campStars, starsToSpawn}});
}
void BundleService::AddManuallyTriggeredBundle(const std::string& id, int seconds, Items items,
                                               BundlePurchaseType purchaseType, int gemCost) {
    AddBundle(
        {LowerCase(id), std::move(items), purchaseType, gemCost, seconds, id, BundleType::ENABLE_BY_RULE});
}

void BundleService::AddBundle(BundleData bundle) {
    if (bundle.ID.empty()) return;
    std::string id = bundle.ID;
    m_statuses.Set(id, StoredStatus(id));
    m_bundles.Set(id, std::make_shared<const BundleData>(std::move(bundle)));
}
IBundleService::Bundle BundleService::GetBundle(const std::string& id) const {
    return m_bundles.Get(LowerCase(id));
}

BundleStatus BundleService::GetBundleStatus(const std::string& id) const {
    return m_statuses.Get(LowerCase(id), BundleStatus::EXPIRED);
}
void BundleService::SetBundleStatus(const std::string& id, BundleStatus status) {
    std::string known = LowerCase(id);
    if (m_bundles.Contains(known))
        ZoServices::GetDB().SetInt(FCConsts::PERSISTENCY_KEY__BUNDLE_STATUS_KEY_PREFIX + known, int(status));
}

// ---- Offers ----

void BundleService::StartBundleTimer(const std::string& id, bool listen) {
    Bundle bundle = m_bundles.Get(id);
    if (!bundle) return;
    ZoServices::GetTimerService().AddTimer(Make<TimerData>(id, DateTime::UtcNow(), bundle->ExpireSeconds),
                                           true);
    if (listen) {
        LogInfo(">>>>>>>>>>>>> ADd listener > " + id);
        OfferChests::ListenForItsEnd(id);
    }
    LogInfo(">>>>>>>>>>>>> StartBundleTimer > " + id);
}
void BundleService::StopBundleTimer(const std::string& id) {
    if (id.empty()) return;
    ZoServices::GetTimerService().StopTimer(id);
    LogInfo(">>>>>>>>>>>>> StopBundleTimer > " + id);
}

void BundleService::OnStat(std::string stat, int value) {
    using Config = FablecrestAppConfig;
    bool isForMoney = Config::TIMED_BUNDLE_CHESTS_ENABLED();
    if (!isForMoney && !Config::PREMIUM_TIMED_BUNDLE_CHESTS_STATE()) return;
    for (const auto& [id, bundle] : m_bundles) {
        const BundleEnableConfig& rule = bundle->EnableConfig;
        if (bundle->Type != BundleType::ENABLE_BY_RULE || rule.StatKey != stat || rule.StatValue != value ||
            bundle->PurchaseType != (isForMoney ? IAP : GEM) || !CanBeOffered(*bundle))
            continue;
        // If the game was closed before a star's reward dropped, that star is reached a second time.
        if (IsInCamp(bundle->InGameItemID)) continue;
        LogInfo(fmt::format("---- ENABLE ----- {} [{} =  {}]", id, stat, value));
        if (rule.EnableAction == BundleEnableAction::FALL_FROM_SKY) {
            Ref<DrawnObject> chest = DrawnObject::CreateInFreeCell(
                bundle->InGameItemID,
                {.particlesPrefab = "ParticleRoot_EarthImpact", .shakeCameraVerticalImpact = true});
            if (chest) AudioManager::PlayAt("SFX_StarImpact", chest->GetNode());
        }
        ZoServices::GetDB().SetInt(id, 1);
        StartBundleTimer(id, true);
    }
}
