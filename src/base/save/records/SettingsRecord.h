#pragma once
#include "engine/core/Enum.h"
#include "save/records/RecordCodec.h"

/// Bits of `SaveData_Settings::m_CommonSettings`.
ENUM(ModalSettingsCommonEnum, None = 0, CameraFreeViewFeatureEnabled = 1, CameraFreeViewTutorialSeen = 2,
     LockModeTutorialSeen = 4)

/// The player's choices on the settings screens, and which tips were shown. Its file is "_Settings".
struct SaveData_Settings {
    static constexpr int Format = 28;

    bool m_soundOn = false, m_musicOn = false;
    bool m_tutorialOn = false;
    bool m_noPurchaseModeOn = false;
    float m_performanceVsBatteryRatio = 0;  // from one half up, performance has priority
    bool m_tapConfirmOn = false;
    bool m_campAutonomyOn = false;
    std::string m_playerName;
    bool m_isRerarEnabled = false;
    bool m_preferDragonMerge = false;
    bool m_effectToggle = true;
    bool m_overlayMergeEnabled = false;
    int m_vezSizeIndex = 0;  // the size of dragons
    bool m_bigPadUI = true;
    bool m_event_dupe_disabled = false;
    bool m_LevelForbiddenChainReactions = false;
    bool m_DragonBookAutoOpen = false;
    bool m_extraBar = false;
    uint16_t m_preferBarId = 0;
    bool m_longTouchEnabled = false;
    bool m_showSoldOutItem = false;
    bool m_screenNeverSleep = false;
    bool m_wormholeConfirm = true, m_wormholeHide = false, m_blackHoleConfirm = true;
    ModalSettingsCommonEnum m_CommonSettings = ModalSettingsCommonEnum::None;

    // Videos that were watched for a chalice, and for dragons to wake.
    int m_rvChaliceWatchCount = 0, m_rvDragonSleepWatchCount = 0;
    int64_t m_rvChaliceWatchTime = 0, m_rvDragonSleepWatchTime = 0;

    // Tips that were shown.
    bool m_overlayTipsSeen = false, m_seen_hide_orb_turtorial = false, m_blackHoleTipsSeen = false,
         m_longTouchSeen = false, m_seen_harvest_pause = false, m_seen_harvest_point = false,
         m_seen_harvest_batch = false, m_seen_wormhole = false;

    void Describe(auto& a) {
        if (a.isReader && !a.isTree) {  // the values from before there was a choice
            m_performanceVsBatteryRatio = 1;
            m_campAutonomyOn = true;
        }
        a(m_soundOn, {0});
        a(m_musicOn, {1});
        a(m_tutorialOn, {2});
        a(m_noPurchaseModeOn, {3});
        a(m_performanceVsBatteryRatio, {.key = 4, .since = 2});
        a(m_tapConfirmOn, {.key = 5, .since = 3});
        a(m_campAutonomyOn, {.key = 6, .since = 4});
        a(m_playerName, {.key = 7, .since = 5});
        a(m_rvChaliceWatchCount, {.key = 8, .since = 6});
        a(m_rvChaliceWatchTime, {.key = 9, .since = 6, .asText = true});
        a(m_rvDragonSleepWatchCount, {.key = 10, .since = 6});
        a(m_rvDragonSleepWatchTime, {.key = 11, .since = 6, .asText = true});
        a(m_isRerarEnabled, {.key = 12, .since = 7});
        a(m_preferDragonMerge, {.key = 13, .since = 8});
        a(m_effectToggle, {.key = 14, .since = 9});
        a(m_overlayMergeEnabled, {.key = 15, .since = 10});
        a(m_overlayTipsSeen, {.key = 16, .since = 10});
        a(m_vezSizeIndex, {.key = 17, .since = 11});
        a(m_bigPadUI, {.key = 18, .since = 12});
        a(m_event_dupe_disabled, {.key = 19, .since = 13});
        a(m_seen_hide_orb_turtorial, {.key = 20, .since = 14});
        a(m_LevelForbiddenChainReactions, {.key = 21, .since = 15});
        a(m_DragonBookAutoOpen, {.key = 22, .since = 16});
        a(m_extraBar, {.key = 23, .since = 17});
        a(m_preferBarId, {.key = 24, .since = 18});
        a(m_blackHoleTipsSeen, {.key = 25, .since = 19});
        a(m_longTouchEnabled, {.key = 26, .since = 20});
        a(m_longTouchSeen, {.key = 27, .since = 21});
        a(m_seen_harvest_pause, {.key = 28, .since = 22});
        a(m_seen_harvest_point, {.key = 29, .since = 22});
        a(m_seen_harvest_batch, {.key = 30, .since = 22});
        a(m_seen_wormhole, {.key = 31, .since = 23});
        a(m_showSoldOutItem, {.key = 32, .since = 23});
        a(m_screenNeverSleep, {.key = 33, .since = 23});
        a(m_wormholeConfirm, {.key = 34, .since = 24});
        a(m_wormholeHide, {.key = 35, .since = 25});
        a(m_blackHoleConfirm, {.key = 36, .since = 26});
        a(m_CommonSettings, {.key = 37, .since = 27});
        if (a.Version(Format, {38}) < 28 && a.isReader) m_wormholeConfirm = m_blackHoleConfirm = true;
    }
};
