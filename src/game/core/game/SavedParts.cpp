// What the core of the game keeps in the player's records.
#include "core/game/SavedParts.h"

#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/platform/Device.h"
#include "foundation/ITimerService.h"
#include "level/Level.h"
#include "login/ChannelHelper.h"
#include "save/records/PlayerRecord.h"
#include "save/records/SettingsRecord.h"

namespace {
using PlayerParts = SavedParts<SaveData_PlayerData>;
using SettingsParts = SavedParts<SaveData_Settings>;

constexpr auto k_playersOptions = [](auto& saved, auto copy) {
    GameSettings& now = GameSettings::S();
    copy.Bit(saved._orb_settings, 1, now.ShowOrbNumber);
    copy.Bit(saved._orb_settings, 2, now.ShowOrbColor);
    copy.Bit(saved._orb_settings, 4, now.ShowOrbLabel);
    copy.Bit(saved._orb_settings, 8, now.ShowOrbInfo);
    copy.Bit(saved._orb_settings, 16, now.SortOrbConfirm);
    copy(saved.m_CrackAllBubble, now.CrackAll);
    copy(saved.m_CrackSingleBubble, now.CrackSingle);
    copy(saved.m_FarmEffectOn, now.FarmEffect);
    copy(saved.m_SkipAdsByScore, now.SkipAdsUseCopper);
    copy(saved.m_DontShowSuccessTips, now.DontShowSkipSuccess);
    copy(saved.m_FillAllEnergy, now.FillAllEnergy);
    copy(saved.m_matchCountDisplay, now.MatchCountDisplay);
    copy(saved.m_campMergeRequiresOverlap, now.CampMergeRequiresOverlapToInitiate);
    copy(saved.m_campAllowChainReactions, now.CampAllowChainReactions);
    copy(saved.m_LevelUIDisabled, now.LevelUIDisabled);
    copy(saved.m_UseNewSellBtn, now.UseNewSellBtn);
    copy(saved.m_onlyDisplayIcon, now.InWorldUI_ShowIconOnly);
    copy(saved.m_uiGameToggleSetting, now.UIToggleSetting);
    copy(saved.m_ownedMusic, now.OwnedMusic.Items());
    copy(saved.m_eventEntryRotationDisabled, now.EventEntryRotationDisabled);
    copy(saved.FixedRewardKeyIDs, now.FixedRewardKeyIDs.Items());
    copy(saved.ConvertedRewardKey, now.ConvertedRewardKey);
    copy(saved.CampVer, now.CampVer);
    copy(saved.eventMapName, now.worldMapName);
    copy(saved.m_mostRecentHomeID, Game::S().m_mostRecentHomeID);
    copy(saved.m_scrollLockActive, Game::S().ScrollLock_SavedState);
};

constexpr auto k_options = [](auto& saved, auto copy) {
    GameSettings& now = GameSettings::S();
    copy(saved.m_tutorialOn, now.TutorialOn);
    copy(saved.m_noPurchaseModeOn, now.NoPurchaseModeOn);
    copy(saved.m_tapConfirmOn, now.TapConfirmSettingOn);
    copy(saved.m_campAutonomyOn, now.CampAutonomyOn);
    copy(saved.m_isRerarEnabled, now.isRerarEnabled);
    copy(saved.m_preferDragonMerge, now.PreferDragonMerge5);
    copy(saved.m_overlayMergeEnabled, now.OverlayMergeEnabled);
    copy(saved.m_bigPadUI, now.BigPadUI);
    copy(saved.m_event_dupe_disabled, now.Event_Dupe_Disabled);
    copy(saved.m_LevelForbiddenChainReactions, now.LevelForbiddenChainReactions);
    copy(saved.m_DragonBookAutoOpen, now.DragonBookAutoOpen);
    copy(saved.m_extraBar, now.EnableExtraBar);
    copy(saved.m_preferBarId, now.PreferBarId);
    copy(saved.m_longTouchEnabled, now.LongTouchIndicatorEnabled);
    copy(saved.m_showSoldOutItem, now.ShowSoldOutItemInShop);
    copy(saved.m_screenNeverSleep, now.ScreenNeverSleep);
    copy(saved.m_wormholeConfirm, now.WormholeConfirm);
    copy(saved.m_wormholeHide, now.HideWormhole);
    copy(saved.m_blackHoleConfirm, now.BlackHoleConfirm);
    using Bit = ModalSettingsCommonEnum;
    copy.Bit(saved.m_CommonSettings, int(Bit::CameraFreeViewFeatureEnabled),
             now.CameraFreeViewFeatureEnabled);
    copy.Bit(saved.m_CommonSettings, int(Bit::CameraFreeViewTutorialSeen), now.CameraFreeViewTutorialSeen);
    copy.Bit(saved.m_CommonSettings, int(Bit::LockModeTutorialSeen), now.LockModeTutorialSeen);
    copy(saved.m_overlayTipsSeen, now.OverlayTipsSeen);
    copy(saved.m_seen_hide_orb_turtorial, now.HideOrbTutorialSeen);
    copy(saved.m_blackHoleTipsSeen, now.BlackHoleTipsSeen);
    copy(saved.m_longTouchSeen, now.LongTouchTipsSeen);
    copy(saved.m_seen_harvest_pause, now.HarvestPauseSeen);
    copy(saved.m_seen_harvest_point, now.HarvestPointSeen);
    copy(saved.m_seen_harvest_batch, now.HarvestBatchSeen);
    copy(saved.m_seen_wormhole, now.WormholeSeen);
};

void SavePlace(SaveData_PlayerData& saved) {
    saved.m_wasSavedInLevel = Game::InLevelOrHome() && !Game::S().IsChangingScenes;
    saved.m_savedInLevelID = saved.m_wasSavedInLevel ? Game::S().CurrentLevel->ID : "";
}
void LoadPlace(const SaveData_PlayerData& saved) {
    if (saved.m_wasSavedInLevel) Game::S().GamePreviouslyExitedOnLevelID = saved.m_savedInLevelID;
}

void SaveTimers(SaveData_PlayerData& saved) {
    if (ZoServices::IsReady()) saved.m_TimerServerData = ZoServices::GetTimerService().GetTimerData();
}
void LoadTimers(const SaveData_PlayerData& saved) {
    if (!ZoServices::IsReady()) return;
    ZoServices::GetTimerService().SetTimerData(saved.m_TimerServerData);
    ZoServices::GetTimerService().Reload();
}

void EnterGame() {
    GameSettings::S().LevelUIDisabled &= ~2;           // the camp's buttons are always shown at the start
    Game::S().IsPlayingGame = !Game::S().InLoginMode;  // from now on the saves are the player's
    ChannelHelper::Instance().EnterGame(PlayerParts::IsNew());
}
void FollowSettings() {
    GameSettings& settings = GameSettings::S();
    if (settings.PreferBarId == 2) settings.PreferBarId = 0;  // a bar that no longer exists
    if (FablecrestAppConfig::IN_RERAR_TEST())
        settings.isRerarEnabled = true;  // players who have the guide keep him
    Device::KeepScreenAwake(settings.ScreenNeverSleep);
}
}  // namespace

void RegisterPlayersRecords() {
    PlayerParts::Register(LoadScriptID::LoadPlayerData, ZoSaveLoad::PLAYER);
    PlayerParts::AddPairs(k_playersOptions);
    PlayerParts::Add(&SavePlace, &LoadPlace);
    PlayerParts::Add(&SaveTimers, &LoadTimers);
    LoadScript::Restore(LoadScriptID::LoadPlayerData, &EnterGame);
    SettingsParts::Register(LoadScriptID::LoadSettings, ZoSaveLoad::SETTINGS);
    SettingsParts::AddPairs(k_options);
    LoadScript::Restore(LoadScriptID::LoadSettings, &FollowSettings);
}
