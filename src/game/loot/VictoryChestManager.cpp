#include "loot/VictoryChestManager.h"

#include <algorithm>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/GuiManager.h"
#include "reports/AdjustEvents.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;

// ---- One place ----

Ptr<MatchObjectDefinition> VictoryChestVO::Definition() const {
    return MatchObjectDefinition::Find(m_chestPrefabName);
}
int VictoryChestVO::TimeToUnlock() const {
    Ptr<MatchObjectDefinition> kind = Definition();
    return kind ? ToInt(std::max(kind->TimedUnlockSeconds, 0.f)) : 0;
}
double VictoryChestVO::TimeLeft() const {
    return TimeToUnlock() - DateTime::UtcNow().SecondsSince(m_timeUnlockStarted);
}
int VictoryChestVO::TimeToUnlockInSeconds() const {
    return std::max(ToInt(float(TimeLeft())), 0);
}
float VictoryChestVO::GetRemainingTimePercentage() const {
    int all = TimeToUnlock();
    return all > 0 ? 1 - float(TimeToUnlockInSeconds()) / float(all) : 1;
}
VictoryChestState VictoryChestVO::GetState() const {
    if (m_chestPrefabName == k_Empty) return VictoryChestState::Empty;
    if (!m_hasStartedUnlocking) return VictoryChestState::Locked;
    return TimeLeft() > 0 ? VictoryChestState::Unlocking : VictoryChestState::Ready;
}

// ---- All places ----

bool VictoryChestManager::FeatureIsActive() {
    return FablecrestAppConfig::RETENTION_CHESTS_ENABLED();
}

int VictoryChestManager::GetCurrentTierIndex() {
    constexpr int CHEST_THRESHOLDS[] = {199, 374};
    int healed = ZoSaveLoad::HasHomeStats() ? ZoSaveLoad::LoadHomeStats().m_healedLand : 0;
    return int(std::ranges::count_if(CHEST_THRESHOLDS, [=](int threshold) { return healed > threshold; }));
}

int VictoryChestManager::NumberOfOccupiedSlots() {
    return int(std::ranges::count_if(S().chestsInventory, [](const VictoryChestVO& chest) {
        return chest.GetState() != VictoryChestState::Empty;
    }));
}
const VictoryChestVO* VictoryChestManager::GetChestCurrentlyUnlocking() {
    auto found =
        std::ranges::find(S().chestsInventory, VictoryChestState::Unlocking, &VictoryChestVO::GetState);
    return found == S().chestsInventory.end() ? nullptr : &*found;
}

namespace {
void Report(const char* step, const VictoryChestVO& chest, int seconds = -1) {
    ZoAnalyticsHelper::SendRewardChestEvent("victory", step, chest.m_chestPrefabName,
                                            VictoryChestManager::NumberOfOccupiedSlots(), seconds);
}
}  // namespace

void VictoryChestManager::AddNewChestToInventory(const std::string& prefabName) {
    auto free = std::ranges::find(S().chestsInventory, VictoryChestState::Empty, &VictoryChestVO::GetState);
    if (free == S().chestsInventory.end())
        return ReportFault("Tried to add victory chest to inventory but it's full.");
    VictoryChestVO chest;
    chest.m_chestPrefabName = prefabName;
    Report("received", chest);
    *free = chest;
    LogInfo("[ORVELLE] Victory Chest: Added chest");
}

void VictoryChestManager::StartUnlocking(int index) {
    VictoryChestVO& chest = At(index);
    chest.m_hasStartedUnlocking = true;
    chest.m_timeUnlockStarted = DateTime::UtcNow();
    ZoSaveLoad::SavePlayerData();
    S().UpdatedChests.CallEach("a victory chest");
    Report("unlock_started", chest);
}

void VictoryChestManager::CollectChest(int index, bool isSkipped) {
    VictoryChestVO& chest = At(index);
    Ptr<MatchObjectDefinition> kind = chest.Definition();
    Report(isSkipped ? "unlock_skipped" : "collected", chest, chest.TimeToUnlockInSeconds());
    chest = {};
    if (kind) {
        SaveData_DrawnObject record = DrawnObject::Create_SaveData(kind, CreateReason::TimeChest);
        record.m_onTapCostPaid = true;
        if (Game::InAHomeArea()) {
            Ref<DrawnObject> object = DrawnObject::LoadFromSave_Entity(record, true);
            if (object) {
                object->SetRootPosition(GuiManager::GetScreenCenterInWorldSpace());
                Globals::JumpDropToFreeMetaCell_OrShoveIntoOrb(object, true, {"ParticleRoot_ShopBuyImpact"});
            }
        } else {
            SaveLoad::AddItemToSavedBringHomeRewards(record);
        }
    }
    // Includes the board, where the chest now is.
    ZoSaveLoad::SavePlayerData();
    S().UpdatedChests.CallEach("a victory chest");
}

bool VictoryChestManager::TryOpenForGems(int index) {
    const VictoryChestVO& chest = At(index);
    Ptr<MatchObjectDefinition> kind = chest.Definition();
    if (!kind || !Currencies::CanAfford(CurrencyID::Premium, kind->OnTapGemCost)) return false;
    Currencies::Charge(CurrencyID::Premium, kind->OnTapGemCost, EnumEconSpendType::SPEEDUP_CHEST,
                       {.definition = kind});
    ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID::Premium, EnumEconSpendType::SPEEDUP,
                                          Game::InLevelOrHome() ? Game::S().CurrentLevel->ID : "World_Map",
                                          kind, -1, kind->OnTapGemCost);
    AdjustEvents::OnChestOpenedWithGem();
    AudioManager::Play("SFX_VictoryChest_UnlockNow");
    CollectChest(index, true);
    return true;
}

void VictoryChestManager::DeleteChestsInventory() {
    S().chestsInventory = {};
    ZoSaveLoad::SavePlayerData();
    S().UpdatedChests.CallEach("the victory chests");
}

void VictoryChestManager::Debug_ReduceUnlockTimeInUnlockingChest() {
    constexpr int k_left = 30;
    for (VictoryChestVO& chest : S().chestsInventory)
        if (chest.GetState() == VictoryChestState::Unlocking)
            chest.m_timeUnlockStarted = DateTime::UtcNow().AddSeconds(k_left - chest.TimeToUnlock());
}

// ---- Texts ----

std::string VictoryChestManager::FormatTimeSpanWithUnits(int seconds) {
    return seconds < 60 ? TimeSpans::FormatWithUnits(seconds) : TimeSpans::FormatToTheSecond(seconds);
}
std::string VictoryChestManager::FormatHours(int seconds) {
    return Format(Texts::Time_Hour_Unit(), seconds / 3600);
}
// ---- Saving ----

void VictoryChestManager::Register() {
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& record) {
            record.victoryChestsInventory.clear();
            for (const VictoryChestVO& chest : S().chestsInventory)
                record.victoryChestsInventory.push_back({chest.m_chestPrefabName,
                                                         chest.m_timeUnlockStarted.ToFileTime(),
                                                         chest.m_hasStartedUnlocking});
        },
        [](const SaveData_PlayerData& record) {
            S().chestsInventory = {};
            for (size_t i = 0; i < std::min<size_t>(record.victoryChestsInventory.size(), chestCount); ++i) {
                const SaveData_VictoryChest& saved = record.victoryChestsInventory[i];
                // Never later than now, in case the clock was set back.
                DateTime begun = DateTime::FromFileTime(
                    std::clamp<int64_t>(saved.m_timeUnlockStarted, 0, DateTime::UtcNow().ToFileTime()));
                S().chestsInventory[i] = {saved.m_chestPrefabName, begun, saved.m_hasStartedUnlocking};
            }
        });
}
