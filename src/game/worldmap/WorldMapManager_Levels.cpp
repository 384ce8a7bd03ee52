// Going from the map into a level, and what a won level opens on the map.
#include "board/camera/CameraManager.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/AdjustEvents.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Component_NGUI_IsModal.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"
#include "worldmap/tips/TomeTip.h"

namespace Texts = ScriptLocalization::Script;

// ---- Entering a level ----

namespace {
/// Whether the level's save still fits its map. If not, the save is deleted, and the player is told; a camp's
/// save is always kept, unless it can't be read at all.
bool IsSaveUsable(const LevelData& level, const WorldMapManager::Entry& entry) {
    if (!Level::LevelSaveFileExists(level.LevelID)) return true;
    int saved = Level::GetSaveFileMapVersion_IfSaveExists(level.LevelID);
    int current = Level::GetMostCurrentMapVersionNumber(level.LevelID);
    if (saved == current) return true;
    if (!level.IsAHomeArea) {
        if (entry.uiTransitionerToHide) entry.uiTransitionerToHide->Hide();
        Level::DeleteSaveFileAndBackup(level.LevelID);
        if (entry.mapLocation) entry.mapLocation->IsInProgressHidden = true;
        PopupManager::Show(ModalGeneric1ButtonDefinition::Create(Texts::Dialog_LevelUpdated_Title(),
                                                                 Texts::Dialog_LevelUpdated_Body()));
        return false;
    }
    ReportFault("Camp had an unexpected version number: " + std::to_string(saved) + ". Expected " +
                std::to_string(current));
    if (saved < 0) ZoSaveLoad::ForceDeleteCorruptedFile(level.LevelID);
    return saved >= 0;
}

/// The price for the player to enter.
int PriceOf(const LevelData& level, int additiveCost) {
    return Level::LevelSaveFileExists(level.LevelID)
               ? WorldMapManager::PriceToGoOn(level, level.Stats().m_timesExitedWithoutEnd, additiveCost)
               : level.EnergyCost() + additiveCost;
}
}  // namespace

int WorldMapManager::PriceToGoOn(const LevelData& level, int timesLeft, int additiveCost) {
    return std::min(level.EnergyCost() + additiveCost + timesLeft,
                    Currencies::S().CurrencyCaps.Get(CurrencyID::Energy));  // the cap without month cards
}

bool WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(const std::string& levelId, const Entry& entry) {
    if (Game::S().IsChangingScenes) return false;  // a second tap must not cost anything
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    if (!level) {
        ReportFault("there is no level " + levelId);
        return false;
    }
    if (!IsSaveUsable(*level, entry)) return false;
    int price = level->EnergyCost() > 0 ? PriceOf(*level, entry.additiveCost) : 0;
    if (!Currencies::CanAfford(CurrencyID::Energy, price)) {
        Currencies::ShowNotEnoughEnergyDialog();
        return false;
    }
    if (Exists()) Instance()->mostRecentLevelId = levelId;
    if (Game::S().IsShuttingDown) return false;
    Game::S().m_levelOriginGUID = entry.originItemID;
    Game::LoadLevel(levelId, price);
    return true;
}

// ---- Returning from a level ----

Task<> WorldMapManager::OnLevelComplete() {
    co_await NextFrame(GetDestroyToken());
    Game::Statics& game = Game::S();
    TryShowRewardsDialog();
    std::string levelId = game.m_levelIDJustCompletedForFirstTime;
    if (levelId.empty()) co_return;
    TryShowRatingsDialog_AndClearLevelJustWonID();
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    Location completed = GetLocationForLevelID(levelId);
    if (level && completed && !level->LevelUnlockIDs().empty()) {
        PrepareLocationChildrenForAppearance(*level);
        completed->IsNewlyCompleted = true;
        co_await Delay(k_LEVEL_COMPLETION_DELAY, GetDestroyToken());
        TriggerLocationChildrenAppearance(completed, *level, TomeTip::ShowAfterLevel(levelId));
    }
    game.m_levelIDJustCompletedForFirstTime.clear();
}

void WorldMapManager::TryShowRatingsDialog_AndClearLevelJustWonID() {
    if (std::exchange(Game::S().m_levelJustWon, "").empty()) return;
    if (Component_NGUI_IsModal::AreAnyPopupsShowing()) return;
    if (!Game::TryShowRatingDialog()) Game::TryAskForNotificationPermission();
}

void WorldMapManager::TryShowRewardsDialog() {
    const std::string& levelId = Game::S().m_levelJustWon;
    if (levelId.empty()) return;
    std::string reward = std::exchange(NecessaryLevelData::Of(levelId).RewardPrefabNameEarned, "");
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(reward);
    if (!kind) return;
    auto dialog =
        ModalGeneric1ButtonDefinition::Create(Texts::Level_MultiWinRewardGotten_Title(),
                                              Format(Texts::Level_MultiWinRewardGotten_Body(), kind->Name()));
    dialog->ConfirmButtonLabel = Texts::Button_Awesome();
    dialog->FocalObject = reward;
    dialog->ShowRaysForFocalObject = true;
    dialog->IsUnexpected = true;  // the player may still be clicking to get through the victory
    PopupManager::Show(dialog);
    AudioManager::Play("SFX_GotLevelProgressReward");
}

void WorldMapManager::PrepareLocationChildrenForAppearance(const LevelData& level) {
    if (IsSecondVersion()) return;
    for (const std::string& id : level.LevelUnlockIDs())
        if (Location child = GetLocationForLevelID(id))
            child->HideProperty = true;
        else
            LogInfo("找不到Id为" + id + "的worldMapLocation");
}

void WorldMapManager::TriggerLocationChildrenAppearance(const Location& completed, const LevelData& level,
                                                        bool tipActive) {
    bool isFirst = true, hasChosenPlace = m_hasPawnMoved;
    for (const std::string& id : level.LevelUnlockIDs()) {
        Location child = GetLocationForLevelID(id);
        if (!child) continue;
        if (!IsSecondVersion() && !child->IsSecret() && !child->IsAHomeArea())
            child->SetMoveToMode(completed->Position, child->Position);
        child->HideProperty = false;
        if (child->IsSecret()) continue;
        // Players stay at a place that they have already chosen, and needn't be shown a camp that they know.
        bool isElsewhere = hasChosenPlace || (child->IsAHomeArea() && ZoSaveLoad::HasHomeStats());
        if (std::exchange(isFirst, false)) {
            Vector2 place = GetLocationDefinitionPosition(child);
            if (!isElsewhere) MovePawnTo(place);
            if (child->IsAHomeArea()) {
                AdjustEvents::OnHomeUnlock();
                if (!tipActive && !isElsewhere && cameraManager) cameraManager->SwoopTo(place.x, place.y);
                if (!isElsewhere && TomeTip::ShowGameTip(GameTipTypeID::Tip_MapCamp) &&
                    WorldMap_UIEventHandler::Exists()) {
                    WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->Close();
                    WorldMap_UIEventHandler::Instance()->HideWayWhileGuideSpeaks().Forget();
                }
            } else {
                if (!tipActive && !isElsewhere) {
                    MoveCameraTo(place);
                    ShowLevel(child->ActiveLevelID());
                }
                AudioManager::Play("SFX_Bundle_PageFlipSound");
            }
        }
        // Players elsewhere see an arrow at the camp's button instead.
        if (!isElsewhere && !IsSecondVersion() && child->IsAHomeArea() && WorldMap_UIEventHandler::Exists())
            Show(WorldMap_UIEventHandler::Instance()->CampLevelArrow, true);
    }
    AudioManager::Play("SFX_WorldLevelUnlock");
}
