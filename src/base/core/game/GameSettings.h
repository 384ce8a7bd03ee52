#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Observable.h"
#include "engine/core/Static.h"

ENUM(UIToggleSettingEnum, None, WorkQuickCompleteConfirm)

/// The player's options, and which hints they have seen; the whole game reads them. Loaded from the saved
/// records, which the settings screens write.
struct GameSettings {
    // From the settings record.
    bool TutorialOn = true;
    bool NoPurchaseModeOn = false;
    bool TapConfirmSettingOn = true;
    bool CampAutonomyOn = true;  // dragons find work by themselves
    bool PreferDragonMerge5 = false;
    Observable<bool> OverlayMergeEnabled = false;
    bool Event_Dupe_Disabled = false;
    bool LevelForbiddenChainReactions = false;
    bool DragonBookAutoOpen = false;
    Observable<bool> EnableExtraBar = false;  // on the object info
    uint16_t PreferBarId = 0;
    bool ShowSoldOutItemInShop = false;
    bool ScreenNeverSleep = false;
    bool LongTouchIndicatorEnabled = false;
    bool BigPadUI = true;
    float PadScale() const { return BigPadUI ? 0.75f : 0.5f; }
    Observable<bool> WormholeConfirm = true, HideWormhole = false, BlackHoleConfirm = true;
    Observable<bool> CameraFreeViewFeatureEnabled = false;
    bool isRerarEnabled = false;  // the guide character accompanies the player

    // Tips that the player has seen.
    bool OverlayTipsSeen = false, HideOrbTutorialSeen = false, LongTouchTipsSeen = false,
         HarvestPauseSeen = false, HarvestPointSeen = false, HarvestBatchSeen = false, WormholeSeen = false,
         BlackHoleTipsSeen = false, CameraFreeViewTutorialSeen = false, LockModeTutorialSeen = false;

    // From the player's record.
    bool ShowOrbNumber = true, ShowOrbColor = true, ShowOrbLabel = true;
    Observable<bool> ShowOrbInfo = true, SortOrbConfirm = true, OrbMachineSortOrbConfirm = true;
    bool CrackAll = false, CrackSingle = false;
    bool FarmEffect = true;
    bool SkipAdsUseCopper = false, DontShowSkipSuccess = false;
    bool FillAllEnergy = false;
    bool MatchCountDisplay = false;
    bool CampMergeRequiresOverlapToInitiate = false, LevelMergeRequiresOverlapToInitiate = false;
    bool CampAllowChainReactions = true;
    uint8_t LevelUIDisabled = 0;  // 1: the fog is hidden, 2: the camp's buttons
    bool UseNewSellBtn = false;
    bool InWorldUI_ShowIconOnly = false;
    UIToggleSettingEnum UIToggleSetting = UIToggleSettingEnum::None;
    List<std::string> OwnedMusic;
    Observable<bool> EventEntryRotationDisabled = false;
    List<std::string> FixedRewardKeyIDs;  // make-good rewards that the player has received
    bool ConvertedRewardKey = false;      // whether the above includes those from before the record had them
    static constexpr int CampVerLatest = 2;
    int CampVer = 1;                      // version of the camp's layout; 0 only in older records
    std::string worldMapName = "Legacy";  // this or empty: the usual one

    // For this run only.
    Observable<bool> SelectedObjectIsLockMode = false;  // given; nothing in the game reads it
    uint64_t CLOUD_SAVE_INTERVAL = 0;                   // seconds
    bool AdsPersonalization = false;
    bool LongTimeNoSaveWarningDisabled = false;
    bool EnableOldServerCmd = false;
    bool HomeShowTotalScore = false;
    // For this scene only. Given; nothing in the game reads them.
    bool TriggeredEventEntryPopup = false, TriggeredEventEligibilityPopup = false;

    static GameSettings& S() { return Static<GameSettings>(); }
    /// Tells a player in a level what a changed option now does, for as long as the game's object lives.
    static void RegisterUISettings(Ref<Object> game, bool (*isInLevel)());
};
