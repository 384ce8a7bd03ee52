#include "level/LevelData.h"

#include <fmt/format.h>
#include <algorithm>
#include <limits>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/TableValues.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/Codecs.h"
#include "engine/text/Localization.h"
#include "foundation/GlobalHelpers.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "loot/ChaliceTestManager.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "server/client/QuickEggOrderCodec.h"
#include "sound/AudioManager.h"

void LevelData::Describe(Fields<LevelData>& fields) {
    using T = LevelData;
    fields.Add<&T::LevelID>().Add<&T::MapVersion>().Add<&T::LevelChainNumber>();
    fields.Add<&T::EnergyCostDef>().Add<&T::EventType>().Add<&T::SteamType>();
    fields.Add<&T::IsChallenge>().Add<&T::IsAHomeArea>();
    fields.Add<&T::StartsVisible>().Add<&T::IsTest>().Add<&T::IsSecret>();
    fields.Add<&T::DontSave>().Add<&T::StartX>().Add<&T::StartY>();
    fields.Add<&T::Zoom16x9>().Add<&T::Zoom4x3>();
    fields.Add<&T::LevelCompletionPrefabNeeded>();
    fields.Add<&T::LevelCompletionPrefabCount>();
    fields.Add<&T::LevelCompleteSoundIndex>().Add<&T::MusicTrackIndex>();
    fields.Add<&T::MusicTrackIndex2>().Add<&T::MusicTrackIndex2PlayTime>();
    fields.Add<&T::LevelUnlocks>().Add<&T::LevelUnlocksChallengeAB>();
    fields.Add<&T::ZomblinTowerID>().Add<&T::EnemyScenarioID>();
    fields.Add<&T::ShopTags>().Add<&T::LevelStartTipID>().Add<&T::TomeTipID>();
    fields.Add<&T::ShowArrowOnTomeTip>().Add<&T::GoalRewardPrefabName>();
    fields.Add<&T::LevelLootPrefix>().Add<&T::V1Reward>().Add<&T::V1DupeCost>();
    fields.Add<&T::V1Mins>().Add<&T::V1Secs>();
    fields.Add<&T::ChallengeReward1>().Add<&T::RewardDupeCostGems1>();
    fields.Add<&T::ChallengeReward2>().Add<&T::RewardDupeCostGems2>();
    fields.Add<&T::ChallengeReward3>().Add<&T::RewardDupeCostGems3>();
    fields.Add<&T::TimedChestPrefix>().Add<&T::MaxFreeLoot>();
    fields.Add<&T::BasicRewardEgg>().Add<&T::RareRewardEgg>();
    fields.Add<&T::FreeCoin1>().Add<&T::FreeCoinCountRange>();
    fields.Add<&T::FreeRewardChance1>().Add<&T::FreeRewardChance2>();
    fields.Add<&T::PremiumLoot>().Add<&T::PremiumLootChance>();
    fields.Add<&T::DisableCreationLoot>().Add<&T::EliteRewardEggNest>();
    fields.Add<&T::ExaltedRewardEggNest>().Add<&T::WindLoot>();
    fields.Add<&T::WindLootSpeedRange>();
    fields.Add<&T::WindLootSpawnDelayRangeSeconds>();
    fields.Add<&T::WindLootCountPerWaveRange>();
    fields.Add<&T::WindLootWaveDelayRangeSeconds>();
    fields.Add<&T::GoodMins>().Add<&T::GoodSecs>().Add<&T::GreatMins>();
    fields.Add<&T::GreatSecs>().Add<&T::EpicMins>().Add<&T::EpicSecs>();
    fields.Add<&T::ChallengeSecsInc>().Add<&T::GoodScore>();
    fields.Add<&T::GreatScore>().Add<&T::EpicScore>();
    fields.Add<&T::ProgressReward1>().Add<&T::ProgressReward2>();
    fields.Add<&T::ProgressReward3>().Add<&T::UnlockIndexGoal>();
    fields.Add<&T::KeyBanner>().Add<&T::KeyMapNameOverride>().Add<&T::Parent>();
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
const std::vector<LevelName>& LevelData::LevelUnlockIDs() const {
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
        ReportFault("Level " + LevelID +
                    " Has rewards, but not all the Elite / Exalted Egg Nest Rewards are set.");
    if (Goals().AllGoalsIDMap.IsEmpty()) LogInfo("Entering a level with no goals defined: " + LevelID);
}

// ---- The player's results ----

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
    return std::max(Stats().m_numProgressRewardsCollected, 0);  // a save may contain anything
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
/// None if the text can't be read.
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
