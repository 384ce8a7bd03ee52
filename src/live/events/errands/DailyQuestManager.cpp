#include "events/errands/DailyQuestManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "commerce/zozi/TimedShop.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/platform/CrashReports.h"
#include "engine/script/Console.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "events/errands/DailyQuestShip.h"
#include "events/errands/Modal_DailyQuest.h"
#include "level/LevelDataManager.h"
#include "loot/LootBundle.h"
#include "loot/LootTable.h"
#include "loot/eggbank/ZoEggBankItemDropManager.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "sound/AudioManager.h"
#include "worldmap/WorldMapManager.h"

void DailyQuestData::Describe(Fields<DailyQuestData>& fields) {
    using Q = DailyQuestData;
    fields.Add("Quest ID", &Q::questId).Add("Level Range", &Q::levelRange).Add("Weight", &Q::weight);
    fields.Add("Requested Item ID", &Q::requestedItemId);
    fields.Add("Requested Amount Range", &Q::requestItemCount);
    fields.Add("Reward 1 ID", &Q::rewardLootID).Add("Reward 1 Amount", &Q::rewardItemCount);
    fields.Add("Bonus Chance", &Q::bonusChance);
    fields.Add("Bonus Reward ID", &Q::bonusLootID).Add("Bonus Reward Amount", &Q::bonusItemCount);
}

void DailyQuestManager::LoadQuestData() {
    S().quests.Clear();
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kDailyQuests))
        if (row["Quest ID"].HasValue()) S().quests.Add(ReadRow<DailyQuestData>(row));
}

// ---- A new errand ----

namespace {
using Manager = DailyQuestManager;

bool CanEnable() {
    if (FablecrestAppConfig::RERAR_ENABLED() && !WorldMapManager::IsZoziRescued()) return false;
    return Manager::Quest().hasFeature &&
           Manager::Quest().numOfTimesPlayerEnteredCamp >= Manager::DAILY_QUEST_CAMP_ENTRY_REQUIREMENT;
}

/// None if no errand in the table has any weight.
Ptr<const DailyQuestData> DrawQuest() {
    int levelsWon = LevelDataManager::GetNumLevelsWon();
    std::vector<Ptr<const DailyQuestData>> candidates;
    for (const DailyQuestData& quest : Manager::S().quests)
        if (quest.levelRange.Contains(levelsWon)) candidates.push_back(&quest);
    if (candidates.size() > 1)
        std::erase_if(candidates,
                      [](auto quest) { return quest->questId == Manager::Quest().previousQuestId; });
    if (candidates.empty() && !Manager::S().quests.IsEmpty()) candidates = {&Manager::S().quests[0]};
    Map<Ptr<const DailyQuestData>, float> weights;
    for (auto quest : candidates)
        if (quest->weight > 0) weights.Set(quest, float(quest->weight));
    return Globals::RandomElementWeighted(weights);
}

void ClearQuest() {
    SaveData_DailyQuest& quest = Manager::S().quest;
    quest.previousQuestId = quest.questId;
    quest.hasActiveQuest = false;
}

void ChooseNewQuest() {
    SaveData_DailyQuest& quest = Manager::S().quest;
    if (quest.hasActiveQuest) {
        ZoAnalyticsHelper::SendDailyQuestEvent(quest.questId, "time_out");
        ClearQuest();
    }
    quest.lastRefreshTime = DateTime::UtcNow().ToFileTime();
    quest.playerHasLookedAtQuest = false;
    Ptr<const DailyQuestData> chosen = DrawQuest();
    if (!chosen) return;
    constexpr int k_introductions = 10;
    quest.questId = chosen->questId;
    quest.questTextKey = fmt::format("Daily_Quest_Giver_Intro_{:02}", Globals::RandomInt(1, k_introductions));
    quest.requestedItemId = chosen->requestedItemId;
    quest.requestedItemCount = chosen->requestItemCount.Random();
    quest.collectedItemCount = 0;
    quest.rewardedItemId = LootTable::DrawEvenly(chosen->rewardLootID);
    quest.rewardItemCount = chosen->rewardItemCount;
    quest.bonusChance = chosen->bonusChance * 100;
    quest.bonusItemId = LootTable::DrawEvenly(chosen->bonusLootID);
    quest.bonusItemCount = chosen->bonusItemCount;
    quest.hasActiveQuest = true;
}

Vector2 PlaceOfShip() {
    return Vector2(GlobalDefine::Get().ZoziShipPosition);
}

/// If the clock was set back, he must not stay away for longer than the usual wait.
void LimitWait() {
    int64_t& last = Manager::S().quest.lastRefreshTime;
    last = std::min(last, DateTime::UtcNow().ToFileTime());
}
bool IsDue() {
    return DateTime::UtcNow() > Manager::GetNextRefreshTime();
}
/// Players who have brought everything get the reward even if they didn't collect it in time.
void Renew() {
    Manager::CompleteQuest();
    ChooseNewQuest();
    Component_NGUI_TimedShopMenu::GenerateItemsForSmartTimedShop();
}

void SpawnShip() {
    Ref<DrawnObject> ship = DrawnObject::Create(Manager::k_ship, CreateReason::QuestShip);
    if (ship) ship->SetRootPosition(PlaceOfShip());
}
}  // namespace

void DailyQuestManager::OnEnterCamp() {
    SaveData_DailyQuest& quest = S().quest;
    ++quest.numOfTimesPlayerEnteredCamp;
    if (!quest.isEnabled && !CanEnable()) return;
    quest.isEnabled = true;
    LimitWait();
    Ref<DrawnObject> ship = GetShip();
    // If the boat was lost, it returns with another errand, unless this wait's reward was already given.
    if (IsDue() || (!ship && HasQuest()))
        Renew();
    else
        Component_NGUI_TimedShopMenu::LoadItemsForSmartTimedShopFromSave();
    if (ship) return ship->SetRootPosition(PlaceOfShip());
    SpawnShip();
    if (HasQuest()) ZoAnalyticsHelper::SendDailyQuestEvent(quest.questId, "visible");
}

void DailyQuestManager::RenewInCamp() {
    // A window that opened by itself while the player was away must not block this.
    PopupManager::Definition window = PopupManager::First();
    bool isBusy = Game::IsModalShowingInLevel() && !(window && window->IsUnexpected);
    if (!isBusy) TryRenew();
}
bool DailyQuestManager::TryRenew() {
    LimitWait();
    bool isBegun = HasQuest() && Quest().collectedItemCount > 0;
    if (!GetShip() || !IsDue() || isBegun) return false;
    Renew();
    return true;
}

// ---- Questions ----

Ref<DrawnObject> DailyQuestManager::GetShip() {
    return DrawnObject::FindOfType(MatchObjectDefinition::Find(k_ship));
}

namespace {
/// The objects that he could take now.
List<Ref<DrawnObject>> RequestedItemsInCamp() {
    List<Ref<DrawnObject>> items;
    Ptr<MatchObjectDefinition> kind = Manager::HasQuest() ? Manager::GetRequestedItemDefinition() : nullptr;
    const auto* all = kind ? DrawnObject::Here().DrawnObjectLists.TryGetValue(kind) : nullptr;
    if (!all) return items;
    for (const Ref<DrawnObject>& item : *all) {
        if (items.Count() >= Manager::GetRemainingItemCount()) break;
        if (item && item->AvailableForGeneralUse() && item->MayBeTaken()) items.Add(item);
    }
    return items;
}
}  // namespace

int DailyQuestManager::GetCountOfRequestedItemAvailableInCamp() {
    return RequestedItemsInCamp().Count();
}
bool DailyQuestManager::ShouldShowCollectItemsButton() {
    return HasQuest() && GetCountOfRequestedItemAvailableInCamp() > 0;
}
std::string DailyQuestManager::GetQuestText() {
    return Localization::Get("Script/" + Quest().questTextKey);
}
Ptr<MatchObjectDefinition> DailyQuestManager::GetRequestedItemDefinition() {
    return MatchObjectDefinition::Find(Quest().requestedItemId);
}
Ptr<MatchObjectDefinition> DailyQuestManager::GetRewardItemDefinition() {
    return MatchObjectDefinition::Find(Quest().rewardedItemId);
}
int DailyQuestManager::GetBonusChance() {
    return int(std::nearbyint(Quest().bonusChance));
}
DateTime DailyQuestManager::GetNextRefreshTime() {
    return DateTime::FromFileTime(Quest().lastRefreshTime)
        .AddSeconds(FablecrestAppConfig::ZOZI_REFRESH_TIME() * 3600.0);
}
double DailyQuestManager::GetTimeRemaining() {
    return GetNextRefreshTime().SecondsSince(DateTime::UtcNow());
}

// ---- What the player does ----

void DailyQuestManager::OnTap() {
    if (!HasQuest()) return;
    if (!GetRequestedItemDefinition() || !GetRewardItemDefinition())
        return CrashReports::Custom("ZoziItemException", "Zozi's trying to show an object with no data",
                                    StackText());
    PopupManager::Show(Modal_DailyQuest::k_template);
}
void DailyQuestManager::OnQuestPopupOpen() {
    S().quest.playerHasLookedAtQuest = true;
    ZoAnalyticsHelper::SendDailyQuestEvent(Quest().questId, "click");
}

namespace {
void HandOver(const Ref<DrawnObject>& item, const Ref<DrawnObject>& ship) {
    SaveData_DailyQuest& quest = Manager::S().quest;
    bool isLast = ++quest.collectedItemCount == quest.requestedItemCount;
    ObjectAnim::HandOver(item, ship, isLast);
}

/// Things without room go into a bubble. A rucksack with something that newer content lacks would never open.
void DropRucksack(const char* prefabName, const std::string& item, int count) {
    if (!MatchObjectDefinition::Find(item)) return;
    Ref<DrawnObject> ship = Manager::GetShip();
    Ref<DrawnObject> rucksack = DrawnObject::Create(prefabName, CreateReason::Default);
    if (!rucksack) return;
    rucksack->CustomLootBundle()->Clear();
    rucksack->CustomLootBundle()->AddLoot(item, count);
    rucksack->SetRootPosition(ship ? Vector2(ship->DrawnCenter()) : PlaceOfShip());
    rucksack = Globals::SwoopDropToFreeMetaCell_OrShoveIntoOrb(rucksack, true);
    ObjectAnim::PlayNewObjectAppear(rucksack);
}
}  // namespace

void DailyQuestManager::CollectAvailableItemsFromCamp() {
    Ref<DrawnObject> ship = GetShip();
    if (!ship) return;
    for (const Ref<DrawnObject>& item : RequestedItemsInCamp()) HandOver(item, ship);
}

void DailyQuestManager::CompleteQuest() {
    if (!HasQuest() || !IsCompleted()) return;
    SaveData_DailyQuest& quest = S().quest;
    ClearQuest();
    ++quest.numOfQuestsCompleted;
    DropRucksack("QuestGiver_Rucksack", quest.rewardedItemId, quest.rewardItemCount);
    if (float(Globals::RandomInt(0, 99)) < quest.bonusChance)
        DropRucksack("QuestGiver_Rucksack_Bonus", quest.bonusItemId, quest.bonusItemCount);
    ZoEggBankItemDropManager::DropEggs(ZoEggBankItemDropEvent::Zozi, PlaceOfShip(), CreateReason::QuestShip);
    ZoAnalyticsHelper::SendDailyQuestEvent(quest.questId, "collect");
    AudioManager::Play("SFX_Zozi_TapCollectReward");
    ZoSaveLoad::SavePlayerData();
}

// ---- For developers ----

std::string DailyQuestManager::GetQuestInfo() {
    const SaveData_DailyQuest& q = Quest();
    std::string active =
        !q.hasActiveQuest
            ? ""
            : Format(
                  "QuestId: {0}, QuestTextKey: {1}, RequestedItemId: {2}, RequestedItemCount: {3}, "
                  "CollectedItemCount: {4}, RewardedItemId: {5}, RewardItemCount: {6}, BonusChance: {7}, "
                  "BonusItemId: {8}, BonusItemCount: {9}",
                  q.questId, q.questTextKey, q.requestedItemId, q.requestedItemCount, q.collectedItemCount,
                  q.rewardedItemId, q.rewardItemCount, q.bonusChance, q.bonusItemId, q.bonusItemCount);
    return Format(
        "NumOfTimesPlayerEnteredCamp: {0}, NumOfQuestsCompleted: {1}, IsEnabled: {2}, "
        "PlayerHasLookedAtQuest: {3}, LastRefreshTime: {4}, ActiveQuestInfo: {5}, PreviousQuestId: {6}",
        q.numOfTimesPlayerEnteredCamp, q.numOfQuestsCompleted, q.isEnabled, q.playerHasLookedAtQuest,
        DateTime::FromFileTime(q.lastRefreshTime).Text(), active, q.previousQuestId);
}
void DailyQuestManager::DEBUG_NEXTDQ() {
    constexpr int64_t k_day = 86400 * DateTime::k_ticksPerSecond;
    S().quest.lastRefreshTime = std::max<int64_t>(S().quest.lastRefreshTime - k_day, 0);
}
void DailyQuestManager::DEBUG_CreateDailyQuestItems() {
    if (HasQuest())
        Console::Run(
            {"SpawnObjectType", Quest().requestedItemId, std::to_string(Quest().requestedItemCount)});
}

void DailyQuestManager::Register() {
    RegisterComponent<Component_DailyQuest_Ship>();
    RegisterComponent<Component_NGUI_DailyQuest_Progress>();
    RegisterComponent<Modal_DailyQuest>();
    RegisterTable<DailyQuestData>(ExcelTextDatabase::kDailyQuests);
    SceneScript::At(SceneMoment::CampBegun, &DailyQuestManager::OnEnterCamp);
    SceneScript::At(SceneMoment::StaysOpen, &DailyQuestManager::RenewInCamp);
    LoadScript::Read(LoadScriptID::LoadInnerMetrics, &LoadQuestData);
    SavedParts<SaveData_PlayerData>::Add([](SaveData_PlayerData& saved) { saved.m_dailyQuestData = Quest(); },
                                         [](const SaveData_PlayerData& saved) {
                                             S().quest =
                                                 saved.m_dailyQuestData.value_or(SaveData_DailyQuest());
                                             S().quest.hasFeature = FablecrestAppConfig::DAILY_QUEST_ENABLED;
                                         });
    CustomCalls::Register("CustomCall_OnTapZoziShip", [](Ref<DrawnObject>, CallDetails) {
        OnTap();
        return true;
    });
    Console::AddValue("errand", [] { return HasQuest() ? Quest().questId : std::string("none"); });
    Console::AddCommand("GetQuestInfo", [](const std::vector<std::string>&) { LogInfo(GetQuestInfo()); });
    Console::AddCommand("DEBUG_NEXTDQ", [](const std::vector<std::string>&) { DEBUG_NEXTDQ(); });
    Console::AddCommand("DEBUG_CreateDailyQuestItems",
                        [](const std::vector<std::string>&) { DEBUG_CreateDailyQuestItems(); });
}
