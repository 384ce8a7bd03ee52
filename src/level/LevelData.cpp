#include "level/LevelData.h"

#include <fmt/format.h>
#include <algorithm>
#include <limits>

#include "core/game/TableValues.h"
#include "data/FablecrestAppConfig.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/Codecs.h"
#include "engine/text/Localization.h"
#include "features/orders/QuickEggOrderCodec.h"
#include "foundation/GlobalHelpers.h"
#include "fx/sound/AudioManager.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "loot/ChaliceTestManager.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "ui/GuiManager.h"

void LevelData::Describe(Fields<LevelData>& fields) {
    using T = LevelData;
    fields.Add("LevelID", &T::LevelID)
        .Add("MapVersion", &T::MapVersion)
        .Add("LevelChainNumber", &T::LevelChainNumber);
    fields.Add("EnergyCostDef", &T::EnergyCostDef)
        .Add("EventType", &T::EventType)
        .Add("SteamType", &T::SteamType);
    fields.Add("IsChallenge", &T::IsChallenge).Add("IsAHomeArea", &T::IsAHomeArea);
    fields.Add("StartsVisible", &T::StartsVisible).Add("IsTest", &T::IsTest).Add("IsSecret", &T::IsSecret);
    fields.Add("DontSave", &T::DontSave).Add("StartX", &T::StartX).Add("StartY", &T::StartY);
    fields.Add("Zoom16x9", &T::Zoom16x9).Add("Zoom4x3", &T::Zoom4x3);
    fields.Add("LevelCompletionPrefabNeeded", &T::LevelCompletionPrefabNeeded);
    fields.Add("LevelCompletionPrefabCount", &T::LevelCompletionPrefabCount);
    fields.Add("LevelCompleteSoundIndex", &T::LevelCompleteSoundIndex)
        .Add("MusicTrackIndex", &T::MusicTrackIndex);
    fields.Add("MusicTrackIndex2", &T::MusicTrackIndex2)
        .Add("MusicTrackIndex2PlayTime", &T::MusicTrackIndex2PlayTime);
    fields.Add("LevelUnlocks", &T::LevelUnlocks).Add("LevelUnlocksChallengeAB", &T::LevelUnlocksChallengeAB);
    fields.Add("ZomblinTowerID", &T::ZomblinTowerID).Add("EnemyScenarioID", &T::EnemyScenarioID);
    fields.Add("ShopTags", &T::ShopTags)
        .Add("LevelStartTipID", &T::LevelStartTipID)
        .Add("TomeTipID", &T::TomeTipID);
    fields.Add("ShowArrowOnTomeTip", &T::ShowArrowOnTomeTip)
        .Add("GoalRewardPrefabName", &T::GoalRewardPrefabName);
    fields.Add("LevelLootPrefix", &T::LevelLootPrefix)
        .Add("V1Reward", &T::V1Reward)
        .Add("V1DupeCost", &T::V1DupeCost);
    fields.Add("V1Mins", &T::V1Mins).Add("V1Secs", &T::V1Secs);
    fields.Add("ChallengeReward1", &T::ChallengeReward1).Add("RewardDupeCostGems1", &T::RewardDupeCostGems1);
    fields.Add("ChallengeReward2", &T::ChallengeReward2).Add("RewardDupeCostGems2", &T::RewardDupeCostGems2);
    fields.Add("ChallengeReward3", &T::ChallengeReward3).Add("RewardDupeCostGems3", &T::RewardDupeCostGems3);
    fields.Add("TimedChestPrefix", &T::TimedChestPrefix).Add("MaxFreeLoot", &T::MaxFreeLoot);
    fields.Add("BasicRewardEgg", &T::BasicRewardEgg).Add("RareRewardEgg", &T::RareRewardEgg);
    fields.Add("FreeCoin1", &T::FreeCoin1).Add("FreeCoinCountRange", &T::FreeCoinCountRange);
    fields.Add("FreeRewardChance1", &T::FreeRewardChance1).Add("FreeRewardChance2", &T::FreeRewardChance2);
    fields.Add("PremiumLoot", &T::PremiumLoot).Add("PremiumLootChance", &T::PremiumLootChance);
    fields.Add("DisableCreationLoot", &T::DisableCreationLoot)
        .Add("EliteRewardEggNest", &T::EliteRewardEggNest);
    fields.Add("ExaltedRewardEggNest", &T::ExaltedRewardEggNest).Add("WindLoot", &T::WindLoot);
    fields.Add("WindLootSpeedRange", &T::WindLootSpeedRange);
    fields.Add("WindLootSpawnDelayRangeSeconds", &T::WindLootSpawnDelayRangeSeconds);
    fields.Add("WindLootCountPerWaveRange", &T::WindLootCountPerWaveRange);
    fields.Add("WindLootWaveDelayRangeSeconds", &T::WindLootWaveDelayRangeSeconds);
    fields.Add("GoodMins", &T::GoodMins).Add("GoodSecs", &T::GoodSecs).Add("GreatMins", &T::GreatMins);
    fields.Add("GreatSecs", &T::GreatSecs).Add("EpicMins", &T::EpicMins).Add("EpicSecs", &T::EpicSecs);
    fields.Add("ChallengeSecsInc", &T::ChallengeSecsInc).Add("GoodScore", &T::GoodScore);
    fields.Add("GreatScore", &T::GreatScore).Add("EpicScore", &T::EpicScore);
    fields.Add("ProgressReward1", &T::ProgressReward1).Add("ProgressReward2", &T::ProgressReward2);
    fields.Add("ProgressReward3", &T::ProgressReward3).Add("UnlockIndexGoal", &T::UnlockIndexGoal);
    fields.Add("KeyBanner", &T::KeyBanner)
        .Add("KeyMapNameOverride", &T::KeyMapNameOverride)
        .Add("Parent", &T::Parent);
}

// ---- Texts ----

std::string LevelData::Text(const std::string& term) const {
    std::string text = term.empty() ? "" : Localization::Get(term);
    return LevelChainNumber.empty() ? text : Replaced(text, "{#}", LevelChainNumber);
}
std::string LevelData::LevelBanner() const {
    return Text(KeyBanner);
}
std::string LevelData::NameOnMap() const {
    std::string own = Text(KeyMapNameOverride);
    return own.empty() ? LevelBanner() : own;
}

// ---- Playing it ----

int LevelData::EnergyCost() const {
    return ChaliceTestManager::GetChaliceCostForLevel(LevelID, EnergyCostDef);
}
const std::vector<std::string>& LevelData::LevelUnlockIDs() const {
    return FablecrestAppConfig::CHALLENGE_LEVELS_OPTIONAL() ? LevelUnlocksChallengeAB : LevelUnlocks;
}
std::optional<LevelData::CameraStart> LevelData::StartCameraVars() const {
    if (!StartX || !StartY || !Zoom16x9) return {};
    return CameraStart{{*StartX, *StartY}, *Zoom16x9, Zoom4x3};
}
void LevelData::PlayLevelCompleteSound() const {
    constexpr const char* sounds[] = {"SFX_LevelComplete_1", "SFX_LevelComplete_2", "SFX_LevelComplete_3",
                                      "SFX_LevelComplete_4", "SFX_LevelComplete_5"};
    AudioManager::Play(sounds[HasLevelCompleteSound() ? LevelCompleteSoundIndex - 1 : 4]);
}
void LevelData::ReportGaps() const {
    if (!IsAHomeArea && !HasLevelCompleteSound())
        LogWarning(fmt::format("There is no level-complete sound {}: {} [{}]", LevelCompleteSoundIndex,
                               LevelBanner(), LevelID));
    if (HasFreeRewards() && (!EliteReward_Nest() || !ExaltedReward_Nest()))
        GuiManager::ErrorMessage("Level " + LevelID +
                                 " Has rewards, but not all the Elite / Exalted Egg Nest Rewards are set.");
}

// ---- How the player did ----

NecessaryLevelData& LevelData::Summary() const {
    return NecessaryLevelData::Of(LevelID);
}
SaveData_LevelStats& LevelData::Stats() const {
    return Summary().Stats;
}
bool LevelData::EverCompleted() const {
    return Summary().EverCompleted();
}
int LevelData::TimesPlayed() const {
    return Stats().m_timesWon + Stats().m_timesLost;
}

LevelGoals& LevelData::Goals() const {
    return LevelGoals::Of(*this);
}

// ---- Rewards ----

Ptr<MatchObjectDefinition> LevelData::Kind(const std::string& prefabName) {
    return prefabName.empty() ? nullptr : MatchObjectDefinition::Find(prefabName);
}
std::vector<std::string> LevelData::TimedChests(const char* size) const {
    if (TimedChestPrefix.empty()) return {};
    return {TimedChestPrefix + "T1" + size, TimedChestPrefix + "T2" + size, TimedChestPrefix + "T3" + size};
}
Ptr<MatchObjectDefinition> LevelData::GetRandomEggRewardDef() const {
    Ptr<MatchObjectDefinition> free = FreeRewardEgg(), rare = RareRewardEggDefinition();
    return rare && (!free || GlobalHelpers::CoinFlip()) ? rare : free;
}

int LevelData::CollectedRewards() const {
    return std::max(Stats().m_numProgressRewardsCollected, 0);  // a save may hold anything
}
int LevelData::GetCurrentProgressRewardNumber() const {
    return CollectedRewards() % 3 + 1;
}
std::string LevelData::GetProgressRewardPrefabName() const {
    if (!HasProgressRewards()) return {};
    const TableValues& values = TableValues::Get();
    switch (GetCurrentProgressRewardNumber()) {
        case 1: return ProgressReward1;
        case 2: return ProgressReward2.empty() ? values.LevelProgressReward2 : ProgressReward2;
        default: return ProgressReward3.empty() ? values.LevelProgressReward3 : ProgressReward3;
    }
}
int LevelData::GetTotalWinsNeededForThisProgressReward() const {
    if (!HasProgressRewards()) return std::numeric_limits<int>::max();
    const TableValues& values = TableValues::Get();
    const int firstRound[] = {values.WinsToReward1, values.WinsToReward2, values.WinsToReward3};
    return values.WinRequirementIncrement * (CollectedRewards() / 3) +
           firstRound[GetCurrentProgressRewardNumber() - 1];
}
int LevelData::GetProgressToProgressReward() const {
    return Stats().m_timesWonSinceLastReward;
}
float LevelData::GetProgressPercentToProgressReward() const {
    return float(GetProgressToProgressReward()) / float(GetTotalWinsNeededForThisProgressReward());
}
int LevelData::GetWinsNeededForNextReward() const {
    return GetTotalWinsNeededForThisProgressReward() - GetProgressToProgressReward();
}

// ---- Orders of event currency ----

namespace {
/// None for a text that can't be read.
QuickEggOrders LoadOrders(const SaveData_LevelStats& stats) {
    auto bytes = FromBase64(stats.m_eventCurrencyOrders);
    if (!bytes || bytes->empty()) return {};
    try {
        return UnpackOrders(*msgpack::unpack(bytes->data(), bytes->size()));
    } catch (const std::exception& error) {
        LogError(std::string("The saved orders of event currency can't be read: ") + error.what());
        return {};
    }
}
void SaveOrders(SaveData_LevelStats& stats, const QuickEggOrders& orders) {
    msgpack::sbuffer bytes;
    msgpack::packer packer(bytes);
    PackOrders(packer, orders);
    stats.m_eventCurrencyOrders = orders.IsEmpty() ? "" : ToBase64({bytes.data(), bytes.size()});
}
}  // namespace

void LevelData::AddCurrencyOrder(const std::string& orderId, int amount) const {
    QuickEggOrders orders = LoadOrders(Stats());
    if (!IsEventLevel() || orders.Contains(orderId)) return;
    orders.Add(orderId, {.OrderId = orderId, .OrderType = "MP_QE", .EggCnt = amount});
    SaveOrders(Stats(), orders);
}
void LevelData::CompleteCurrencyOrder(const std::string& orderId) const {
    QuickEggOrders orders = LoadOrders(Stats());
    if (orders.Remove(orderId)) SaveOrders(Stats(), orders);
}
List<QuickEggOrder> LevelData::GetEventCurrencyOrders() const {
    List<QuickEggOrder> all;
    QuickEggOrders orders = LoadOrders(Stats());
    for (const auto& order : orders) all.Add(order.value);
    return all;
}
void LevelData::ResetEventData(const std::string& eventId) const {
    Stats().m_eventID = eventId;
    Stats().m_eventCurrencyOrders.clear();
}
