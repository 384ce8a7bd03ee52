#include "commerce/offers/BundleService.h"

#include <fmt/format.h>

#include <algorithm>

#include "commerce/offers/OfferChests.h"
#include "core/services/ZoServices.h"
#include "data/FablecrestAppConfig.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/ITimerService.h"
#include "fx/sound/AudioManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/IPersistencyService.h"
#include "services/GameStatsService.h"

namespace {
using BundleData = IBundleService::BundleData;

struct Items : std::vector<BundleItem> {
    Items(std::initializer_list<std::pair<const char*, int>> counts) {
        for (auto [name, count] : counts) insert(end(), size_t(count), BundleItem{name});
    }
};

BundleData TimedChest(int number, int seconds, int stars, int gems, const Items& items) {
    std::string chest = "TimedBundleChest_" + std::to_string(number);
    return {LowerCase(chest), items, BundlePurchaseType::GEM, gems, seconds, chest, stars};
}

std::vector<BundleData> MakeBundles() {
    Items starterPack{{"Dragon_Crimson_Nest", 2}, {"GoldStorage_5", 1}, {"Dragon_Pegasus_Nest", 3}};
    starterPack.push_back({"Premium_2_Root", BundleItemType::GEM, 250});
    const Items ice{
        {"Dragon_Ice_0", 3}, {"Dragon_Sentinal_Nest", 1}, {"Dragon_Life_2_Root", 1}, {"Fallen_Star_4", 1}};
    return {
        {"starter_pack_bundle", starterPack, BundlePurchaseType::IAP, 0, 86400},
        {"starter_pack_expired_bundle", Items{{"Bones 1", 4}, {"NullSkull1", 1}, {"NullSkull2", 1}}},
        {"starter_pack_goldchest_bundle", Items{{"Magic_Coin_4_Root", 1},
                                                {"Dragon_Pegasus_0", 1},
                                                {"Dragon_Grass_Chest", 1},
                                                {"Gold_Vault_1", 1}}},
        TimedChest(1, 1200, 10, 100,
                   {{"Dreamflower_5", 1},
                    {"Dragon_Grass_Nest", 4},
                    {"Dragon_Butterfly_1_Root", 1},
                    {"MonsterHouse_4", 1}}),
        TimedChest(2, 3600, 25, 250,
                   {{"Green_Tree_4", 1},
                    {"Dragon_Green_Nest", 6},
                    {"Dragon_Pegasus_1_Root", 1},
                    {"ChestOfStones_1", 1}}),
        TimedChest(3, 900, 40, 150,
                   {{"PileOfRiches_2", 1},
                    {"Dragon_Crimson_Nest", 4},
                    {"Dragon_Butterfly_1_Root", 1},
                    {"GoldStorage_5", 1}}),
        TimedChest(4, 540, 62, 150,
                   {{"Dragon_Moon_0", 3},
                    {"Dragon_Rock_Nest", 4},
                    {"Dragon_Pegasus_1_Root", 1},
                    {"StoneStorage_5", 1}}),
        TimedChest(5, 2700, 95, 250,
                   {{"Dragon_Skeleton_0", 3},
                    {"Dragon_Spotted_Nest", 4},
                    {"Dragon_Butterfly_2_Root", 1},
                    {"CloudyMountain_1", 1}}),
        TimedChest(6, 7200, 130, 150,
                   {{"Dragon_Wood_0", 3},
                    {"Dragon_Sharp_Nest", 4},
                    {"Dragon_Pegasus_1_Root", 1},
                    {"Idol_Kattryx", 4}}),
        TimedChest(7, 660, 148, 300,
                   {{"Dragon_Nature_0", 5},
                    {"Dragon_Tribal_Nest", 4},
                    {"Dragon_MidasDuck_2_Root", 1},
                    {"Idol_Gromblin", 4}}),
        TimedChest(8, 1500, 176, 250,
                   {{"Dragon_Sun_0", 3},
                    {"Dragon_Cosmos_Nest", 5},
                    {"Dragon_MidasDuck_2_Root", 1},
                    {"Mystery_Egg_1_Nest", 3}}),
        TimedChest(9, 12000, 201, 400, ice),
        {"remotetimedbundle_test", ice, BundlePurchaseType::GEM, 150, 120000, "remotetimedbundle_test"},
        {"baby_dragons_3",
         Items{{"Dragon_AfterLife_1_Root", 1},
               {"Dragon_AfterLife_2_Root", 1},
               {"Dragon_Alien_1_Root", 1},
               {"Dragon_Aqua_1_Root", 1},
               {"Dragon_Asian_1_Root", 1},
               {"Dragon_Aurora_1_Root", 1},
               {"Dragon_Basket_1_Root", 1},
               {"Dragon_Beach_1_Root", 1},
               {"Dragon_Beach_T2_1_Root", 1},
               {"Dragon_Beast_1_Root", 1}},
         BundlePurchaseType::IAP, 0, 259200, "baby_dragons_3"},
    };
}
const std::vector<BundleData>& Bundles() {
    static const std::vector<BundleData> bundles = MakeBundles();
    return bundles;
}

/// The game has its chest, and something to put into it.
bool CanBeOffered(const BundleData& bundle) {
    auto isKnown = [](const std::string& name) { return bool(MatchObjectDefinition::Find(name)); };
    return isKnown(bundle.InGameItemID) &&
           std::ranges::any_of(bundle.BundleItems, isKnown, &BundleItem::BundleItemID);
}
}  // namespace

void BundleService::Start() {
    ZoServices::GetGameStatsService().TrackStat("hometotalstar", {this, &BundleService::OnStars});
}

Ptr<const BundleData> BundleService::GetBundle(const std::string& id) const {
    auto bundle = std::ranges::find(Bundles(), LowerCase(id), &BundleData::ID);
    return bundle == Bundles().end() ? nullptr : &*bundle;
}

void BundleService::StartBundleTimer(const std::string& id, bool listen) {
    auto bundle = std::ranges::find(Bundles(), id, &BundleData::ID);
    if (bundle == Bundles().end()) return;
    ZoServices::GetTimerService().AddTimer(Make<TimerData>(id, DateTime::UtcNow(), bundle->ExpireSeconds),
                                           true);
    if (listen) OfferChests::ListenForItsEnd(id);
    LogInfo(">>>>>>>>>>>>> StartBundleTimer > " + id);
}
void BundleService::StopBundleTimer(const std::string& id) {
    if (id.empty()) return;
    ZoServices::GetTimerService().StopTimer(id);
    LogInfo(">>>>>>>>>>>>> StopBundleTimer > " + id);
}

void BundleService::OnStars(std::string stat, int stars) {
    using Config = FablecrestAppConfig;
    bool isForMoney = Config::TIMED_BUNDLE_CHESTS_ENABLED();
    if (!isForMoney && !Config::PREMIUM_TIMED_BUNDLE_CHESTS_STATE()) return;
    for (const BundleData& bundle : Bundles()) {
        if (bundle.StarsToSpawn == 0 || bundle.StarsToSpawn != stars ||
            bundle.PurchaseType != (isForMoney ? BundlePurchaseType::IAP : BundlePurchaseType::GEM) ||
            !CanBeOffered(bundle))
            continue;
        LogInfo(fmt::format("---- ENABLE ----- {} [{} =  {}]", bundle.ID, stat, stars));
        Ref<DrawnObject> chest = DrawnObject::CreateInFreeCell(
            bundle.InGameItemID,
            {.particlesPrefab = "ParticleRoot_EarthImpact", .shakeCameraVerticalImpact = true});
        if (chest) AudioManager::PlayAt("SFX_StarImpact", chest->GetNode());
        ZoServices::GetDB().SetInt(bundle.ID, 1);
        StartBundleTimer(bundle.ID, true);
    }
}
