#include "worldmap/WorldMap_UIEventHandler.h"

#include "ads/ReRir.h"
#include "ads/ZoPlayer.h"
#include "assets/Component_ResolutionChange.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "loot/views/Component_CurrencyBar.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"
#include "ui/HUDButtonSpotManager.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/MapLocationViewMgr.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"

namespace Texts = ScriptLocalization::Script;

void WorldMap_UIEventHandler::Describe(Fields<WorldMap_UIEventHandler>& fields) {
    using T = WorldMap_UIEventHandler;
    fields.Add<&T::LevelInfoPanelScript>().Add<&T::Location_Home>();
    fields.Add<&T::CampLevelMarker>().Add<&T::CampLevelArrow>();
    fields.Add<&T::CampUIButtonArrow>().Add<&T::VarorLevelArrow>();
    fields.Add<&T::DailyPassHudButton>().Add<&T::Bar_Energy>();
    fields.Add<&T::Label_StarCount>().Add<&T::rewardedVideoButton>();
    fields.Handler<&T::WatchRewardedVideoButtonClicked>();
    fields.Handler<&T::CampButtonClicked>()
        .Handler<&T::SkipToLastLevelButtonClicked>()
        .Handler<&T::ResolutionButtonClicked>()
        .Handler<&T::Event_StarCountPressed>();
}

void WorldMap_UIEventHandler::Start() {
    ReRir::OnRewardedVideoLoaded().Add({this, &WorldMap_UIEventHandler::UpdateUI});
    UpdateUI();
    LogInfo("进入世界地图:" + Scenes::Active());
}
void WorldMap_UIEventHandler::UpdateUI() {
    S().needShowRate = false;
    SetText(Label_StarCount, std::to_string(LevelDataManager::TotalStarsEarned()));
    HUDButtonSpotManager::UpdateButtonVisibility();
}

// ---- Where to look ----

void WorldMap_UIEventHandler::ShowArrows(bool atGuide) {
    Show(VarorLevelArrow, atGuide);
    Show(CampUIButtonArrow, IsCampOpen() && !ZoSaveLoad::HasHomeStats());
}
void WorldMap_UIEventHandler::ShowWayToCamp() {
    Show(CampUIButtonArrow, IsCampOpen());
}
Task<> WorldMap_UIEventHandler::HideWayWhileGuideSpeaks() {
    Show(CampUIButtonArrow, false);
    co_await Until({this, [] { return !NGUI_TomeTipDialog::IsAnyShowing(); }});
    if (WorldMapManager::IsSecondVersion()) ShowWayToCamp();
}
bool WorldMap_UIEventHandler::IsCampOpen() const {
    return WorldMapManager::IsSecondVersion() ? WorldMapManager::isWorldMapV2CampUnlocked()
                                              : CampLevelMarker && CampLevelMarker->IsActiveSelf();
}
void WorldMap_UIEventHandler::HideArrowsAt(const std::string& levelId) {
    if (MapLocationViewMgr::Exists() && levelId == MapLocationViewMgr::Instance()->VarorLevelId)
        return Show(VarorLevelArrow, false);
    if (!Location_Home || levelId != Location_Home->LevelId) return;
    Show(CampLevelArrow, false);
    Show(CampUIButtonArrow, false);
}

// ---- Buttons ----

void WorldMap_UIEventHandler::CampButtonClicked() {
    if (Location_Home && Location_Home->IsUnlocked())
        WorldMapManager::Instance()->LevelClickHome();
    else
        PopupManager::Show(ModalGeneric1ButtonDefinition::Create(Texts::Dialog_CampButtonFail_Title(),
                                                                 Texts::Dialog_CampButtonFail_Body()));
    Show(CampUIButtonArrow, false);
}
void WorldMap_UIEventHandler::ResolutionButtonClicked() {
    Component_ResolutionChange::Open();
}
void WorldMap_UIEventHandler::SkipToLastLevelButtonClicked() {
    Ref<WorldMapManager> map = WorldMapManager::Instance();
    bool isWayWon = MapLocationMgr::Ins().HasCompletedLevelPath();
    const MapLocationMgr::Location& left = MapLocationMgr::Ins().NewestToWin;
    if (isWayWon && left) return map->MoveToLevel(left->ActiveLevelID());  // a place beside the main route
    map->JumpToHighestUnlockedLevel();
    if (isWayWon) ToastMgr::Toast(ScriptLocalization::Get("Misc/Map_EndHint"));
}

void WorldMap_UIEventHandler::Event_GenericConnection_Fail() {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(Texts::Cloud_Modal_CannotConnectGeneric_Header(),
                                                             Texts::Cloud_Modal_CannotConnectGeneric_Body()));
}

void WorldMap_UIEventHandler::UpdateRewardedVideoButton() {
    if (!rewardedVideoButton) return;
    bool isOffered = !Currencies::IsFull(CurrencyID::Energy) && ReRir::CanShowRewardedVideo();
    if (isOffered == rewardedVideoButton->IsActiveSelf()) return;
    Show(rewardedVideoButton, isOffered);
    if (isOffered) ZoAnalyticsHelper::SendRewardedFunnelEvent("精力广告", "显示");
}

bool WorldMap_UIEventHandler::IsChaliceUnderThreshold(int amount) {
    return amount < Currencies::GetCurrencyCap(CurrencyID::Energy);
}

void WorldMap_UIEventHandler::OfferChalice() {
    auto reward = [] {
        int amount = FablecrestAppConfig::RV_CHALICE_REWARD();
        // One may have come back by itself during the film.
        if (int tooMuch = Currencies::Credit(CurrencyID::Energy, amount))
            Currencies::SetCurrencyAmount(CurrencyID::Energy,
                                          Currencies::GetCurrencyAmount(CurrencyID::Energy) + tooMuch);
        ZoPlayer::S().IncrementRvChaliceCount();
        ZoSaveLoad::SaveEssentials();
        ZoAnalyticsHelper::SendRewardedFunnelEvent("精力广告", "成功");
        const Shared<Level>& level = Game::S().CurrentLevel;
        ZoAnalyticsHelper::SendEconEarnEvent(CurrencyID::Energy, EnumEconEarnType::REWARDED,
                                             level ? level->ID : "", {}, -1, amount);
        auto dialog = ModalGeneric1ButtonDefinition::Create(Texts::RV_Chalice_GotDialog_Header(), "");
        dialog->FocalObject = "Energy_1";
        dialog->ShowRaysForFocalObject = true;
        PopupManager::Show(dialog);
    };
    auto decline = [] { ZoAnalyticsHelper::SendRewardedFunnelEvent("精力广告", "取消"); };
    ReRir::ShowRewardVideoWithPopup(
        Texts::RV_Chalice_GetDialog_Body(), "chalice", reward,
        {.declineCallback = decline, .isOfUse = [] { return !Currencies::IsFull(CurrencyID::Energy); }});
}

void WorldMap_UIEventHandler::Event_StarCountPressed() {
    ZoAnalyticsHelper::SendUIEvent("HUD", "StarCount");
    ExplainStars();
}
void WorldMap_UIEventHandler::ExplainStars() {
    // Players who have reached all goals of the camp aren't sent there for more.
    bool hasCampMore =
        LevelDataManager::S().TotalHomeStarsEarned < NecessaryLevelData::S().TotalHomeStarsPossible;
    auto dialog = ModalGeneric1ButtonDefinition::Create(
        Texts::Dialog_LevelStarsEarned_Title(),
        Format(
            hasCampMore ? Texts::Dialog_LevelStarsEarned_Body() : ScriptLocalization::Get("Misc/Map_Stars"),
            LevelDataManager::TotalStarsEarned(), LevelDataManager::TotalStarsPossible()));
    dialog->ConfirmButtonLabel = Texts::Button_Okay();
    dialog->FocalObject = "Tutorial_GoalStar";
    dialog->ShowRaysForFocalObject = true;
    PopupManager::Show(dialog);
}
