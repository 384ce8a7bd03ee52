#pragma once
#include "save/records/EventRecords.h"
#include "save/records/ShopRecords.h"
#include "save/records/TimeRecords.h"

// The player's own record, and records that are only part of it.

/// A victory chest in its slot.
struct SaveData_VictoryChest {
    static constexpr int Format = 1;
    std::string m_chestPrefabName;
    int64_t m_timeUnlockStarted = 0;  // a file time
    bool m_hasStartedUnlocking = false;

    void Describe(auto& a) {
        a(m_chestPrefabName, {0});
        a(m_timeUnlockStarted, {.key = 1, .asText = true});
        a(m_hasStartedUnlocking, {2});
    }
};

struct SaveData_PurpleStarManager {
    static constexpr int Format = 1;
    int m_purpleStarsLeft = 0;
    SaveData_TimeStamp m_purpleStarAppt;  // when there are new ones

    void Describe(auto& a) {
        a.Try(
            [&] {
                a(m_purpleStarsLeft, {1});
                a(m_purpleStarAppt, {0});
            },
            [&](const std::exception& error, int) { BeginAnew(error); });
    }

private:
    void BeginAnew(const std::exception& error);
};

/// Everything that a player has and has chosen outside of boards. Its file is "_playerData". Unused fields
/// must survive a save unchanged: update the loaded record instead of filling a new one.
struct SaveData_PlayerData {
    static constexpr int Format = 47;

    uint64_t m_guidCounter = 0;  // the next object's guid

    // Currencies. Emblems are coins, premium is gems.
    int m_emblems = 0, m_stone = 0, m_premium = 0, m_energy = 0;
    int m_cap_emblems = 0, m_cap_stone = 0, m_cap_premium = 0, m_cap_energy = 0;
    SaveData_TimeStamp m_saveDataNextEnergyTimestamp;  // 0 if none is due
    SaveData_PermaCostIncs m_permaCostIncs;
    SaveData_Shop m_shopSaveData;

    // Where the player was.
    std::string m_mostRecentHomeID;
    bool m_unlockedAnyCamps = false;
    bool m_wasSavedInLevel = false;
    std::string m_savedInLevelID;
    std::string eventMapName;  // the world map's
    int m_HighestLevelId = 0;
    std::string m_levelJustCompleted;  // for the first time; the map must still show what it opens
    int CampVer = 1;

    // Features.
    int m_earnedAdditionalConcurrentHarvesters = 0;
    std::vector<int> spawnedStarGoals;           // the ones that gave an alarm clock
    std::vector<std::string> purchasedAlarmIds;  // of alarm clocks
    int totalSleepReduction = 0;                 // the total from alarm clocks
    int64_t timeOfLastDailyChest = 0;            // a file time
    int totalDailyChestsReceived = 0;
    std::vector<SaveData_VictoryChest> victoryChestsInventory;
    std::optional<SaveData_DailyQuest> m_dailyQuestData;
    std::vector<SaveData_Event> eventsData;
    bool initalEventHasStart = false;
    SaveData_TimeStamp initalEventTimeStart;
    bool HasReceivedFreeTimeBoost = false;
    bool m_MagicPoolOpened = false;
    uint8_t m_MagicPoolFuncOpened = 0;  // bits
    std::string m_TimerServerData;      // the named timers
    std::vector<std::string> m_ownedMusic;
    bool recivedJapanPreregist = false;
    bool ConvertedRewardKey = false;
    std::vector<std::string> FixedRewardKeyIDs;
    SaveData_TimeStamp cloudDBReadTime, cloudDBSaveTime;

    // The player's choices and answers.
    bool m_showingInfoBar = false;
    int _objectBarStatus = 0;  // the info bar's
    bool m_scrollLockActive = false;
    bool m_notificationsPermission_asked_1 = false, m_notificationsPermission_asked_2 = false;
    bool m_campMergeRequiresOverlap = false, m_campAllowChainReactions = true;
    std::string m_headIcon;
    int m_MusicMutiple = 0, m_HomeMusicIndex = 0;
    bool m_hideHomeOrb = false;
    /// What loot orbs show, as bits: number, colour, label, info; and whether to ask before sorting them.
    uint8_t _orb_settings = 255;
    bool m_ShowMerge3BtnWhenPrefer5 = false;
    bool m_CrackAllBubble = false, m_CrackSingleBubble = false;
    bool m_FarmEffectOn = true;
    bool m_SkipAdsByScore = false;
    bool m_FillAllEnergy = false;
    bool m_matchCountDisplay = false;
    uint8_t m_LevelUIDisabled = 0;
    bool m_UseNewSellBtn = false;
    bool m_onlyDisplayIcon = false;
    int m_uiGameToggleSetting = 0;  // bits
    bool m_DontShowSuccessTips = false;
    bool m_eventEntryRotationDisabled = false;

    // Only kept.
    bool m_optOutFromAnalytics = false;
    int eventCurrencyValue = 0;
    int64_t timeOfLastFreeGacha = 0, timeOfEventEnd = 0;
    std::vector<std::string> startedEvents;
    SaveData_TimeStamp m_dragonWakingTimestamp;
    int m_totalDragonActions = -1;
    int m_socialDragonClaimed = 0, m_invitesSent = 0, m_giftsSent = 0;
    SaveData_TimeStamp m_inviteResetTimestamp, m_giftResetTimestamp, m_findFriendsResetTimestamp;
    std::vector<std::string> m_cachedFindFriendsIds;
    std::optional<SaveData_PurpleStarManager> m_purpleStarManagerData;

    void Describe(auto& a) {
        a(m_guidCounter, {.key = 3, .asText = true});
        a(m_cap_emblems, {4});
        a(m_cap_stone, {5});
        a(m_cap_premium, {6});
        a(m_cap_energy, {7});
        a(m_emblems, {8});
        a(m_stone, {9});
        a(m_premium, {10});
        a(m_energy, {11});
        a(m_saveDataNextEnergyTimestamp, {12});
        a(m_earnedAdditionalConcurrentHarvesters, {13});
        a(m_mostRecentHomeID, {14});
        a(m_unlockedAnyCamps, {15});
        a(m_optOutFromAnalytics, {2});
        a(m_wasSavedInLevel, {16});
        if (a.isTree || m_wasSavedInLevel) a(m_savedInLevelID, {17});
        a(m_showingInfoBar, {0});
        a(m_scrollLockActive, {1});
        a(m_permaCostIncs, {18});
        a(m_shopSaveData, {55});
        a(m_purpleStarManagerData, {.key = 19, .inBinary = false});
        a(m_notificationsPermission_asked_1, {21});
        a(m_notificationsPermission_asked_2, {22});
        a(spawnedStarGoals, {23});
        a(purchasedAlarmIds, {24});
        a(totalSleepReduction, {25});
        a(eventCurrencyValue, {26});
        a(timeOfLastFreeGacha, {.key = 27, .asText = true});
        a(startedEvents, {28});
        a(timeOfEventEnd, {.key = 29, .asText = true});
        a(timeOfLastDailyChest, {.key = 30, .asText = true});
        a(totalDailyChestsReceived, {31});
        a(victoryChestsInventory, {32});
        a(m_dailyQuestData, {20});
        a(eventsData, {.key = 33, .byId = true, .unlessEmpty = true});
        a(HasReceivedFreeTimeBoost, {34});
        DescribeDropped(a);
        a(m_campMergeRequiresOverlap, {44});
        a(m_campAllowChainReactions, {.key = 45, .orZero = true});
        a(m_dragonWakingTimestamp, {46});
        a(m_totalDragonActions, {.key = 47, .orZero = true});
        a(m_socialDragonClaimed, {48});
        a(m_invitesSent, {49});
        a(m_inviteResetTimestamp, {50});
        a(m_giftsSent, {51});
        a(m_giftResetTimestamp, {52});
        a(m_findFriendsResetTimestamp, {53});
        a(m_cachedFindFriendsIds, {54});
        a(initalEventHasStart, {60});
        a(initalEventTimeStart, {61});
        a(recivedJapanPreregist, {62});
        a(cloudDBReadTime, {63});
        a(cloudDBSaveTime, {64});
        a(m_headIcon, {65});
        a(eventMapName, {66});
        a(ConvertedRewardKey, {67});
        a(FixedRewardKeyIDs, {68});
        a(CampVer, {.key = 69, .orZero = true});
        a(m_MusicMutiple, {70});
        a(m_HomeMusicIndex, {71});
        a(m_hideHomeOrb, {72});
        a(_orb_settings, {.key = 73});
        a(_objectBarStatus, {74});
        a(m_ShowMerge3BtnWhenPrefer5, {75});
        a(m_CrackAllBubble, {76});
        a(m_FarmEffectOn, {.key = 77});
        a(m_CrackSingleBubble, {78});
        a(m_HighestLevelId, {.key = 79, .since = 33});
        a(m_SkipAdsByScore, {.key = 80, .since = 34});
        a(m_FillAllEnergy, {.key = 81, .since = 35});
        a(m_TimerServerData, {.key = 82, .since = 36});
        a(m_matchCountDisplay, {.key = 83, .since = 37});
        a(m_MagicPoolOpened, {.key = 84, .since = 38});
        a(m_MagicPoolFuncOpened, {.key = 85, .since = 38});
        a(m_LevelUIDisabled, {.key = 86, .since = 39});
        a(m_UseNewSellBtn, {.key = 87, .since = 40});
        a(m_onlyDisplayIcon, {.key = 88, .since = 41});
        a(m_uiGameToggleSetting, {.key = 89, .since = 42});
        a(m_DontShowSuccessTips, {.key = 90, .since = 43});
        a(m_ownedMusic, {.key = 91, .since = 44});
        a(m_eventEntryRotationDisabled, {.key = 92, .since = 45});
        a(m_levelJustCompleted, {.key = 94, .inBinary = false});

        // Bits that were added for orbs, and are initially set.
        int version = a.Version(Format, {93});
        if (a.isReader && version < 46) _orb_settings |= 16;
        if (a.isReader && version < 47) _orb_settings |= 8;
    }

private:
    /// The binary form still has places for lives and challenges, which the game no longer has.
    static void DescribeDropped(auto& a) {
        constexpr int none = Saved::k_notInTree;
        int number = 0;
        SaveData_TimeStamp time;
        std::vector<SaveData_Event_Challenge> challenges;
        auto numbers = [&](int count) {
            while (count-- > 0) a(number, {none});
        };
        numbers(2);
        a(time, {none});
        numbers(2);
        a(challenges, {none});
        numbers(3);
    }
};
