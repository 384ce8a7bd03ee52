#pragma once
#include "save/records/RecordCodec.h"

// How live events and quests are saved.

/// A live event that the player has seen.
struct SaveData_Event {
    static constexpr int Format = 5;
    std::string m_eventId, m_eventName, m_eventAtlasName, m_eventIconName;
    int m_eventProgress = 0;
    int64_t m_timeOfLastFreeGacha = 0;
    int64_t m_timeOfEventEnd = 0;  // Unix seconds
    std::vector<std::string> m_rewardIds;
    std::vector<int> m_rewardProgressThresholds;  // at which they are given
    int spinTime = 0;
    std::vector<bool> doubleItem;
    bool m_hasUserStartedEvent = false, m_userReceivedFinalMissionReward = false;
    // What was shown.
    bool m_hasTeaserBeenShown = false, m_hasEventStartedBeenShown = false,
         m_hasUserSeenEventUpSellPopup = false, m_hasUserSeenDoubleOffer = false;

    /// By the game's clock.
    bool IsEventOver() const;
    int TiersReached() const;
    /// Whether the points are at the last threshold: they go beyond it when its reward is given.
    bool AwaitsLastReward() const;
    std::string LocalId() const { return m_eventId; }
    void Describe(auto& a) {
        a(m_eventId, {0});
        a(m_eventProgress, {1});
        a(m_hasUserStartedEvent, {2});
        a(m_timeOfLastFreeGacha, {.key = 3, .asText = true});
        a(m_timeOfEventEnd, {.key = 4, .asText = true});
        a(m_hasTeaserBeenShown, {5});
        a(m_hasEventStartedBeenShown, {6});
        a(m_eventName, {.key = 7, .since = 2});
        a(m_rewardIds, {.key = 8, .since = 2});
        a(m_rewardProgressThresholds, {.key = 9, .since = 2});
        a(m_hasUserSeenEventUpSellPopup, {.key = 10, .since = 2});
        a(m_hasUserSeenDoubleOffer, {.key = 11, .since = 2});
        a(m_eventAtlasName, {.key = 12, .since = 3});
        a(m_eventIconName, {.key = 13, .since = 3});
        a(m_userReceivedFinalMissionReward, {.key = 14, .since = 4});
        a(spinTime, {.key = 15, .since = 5});
        a(doubleItem, {.key = 16, .since = 5});
    }
};

/// A challenge with a leaderboard. Only exists in old records.
struct SaveData_Event_Challenge {
    static constexpr int Format = 2;
    std::string m_leaderboardKey, m_rawJson;
    bool m_hasPlayerEnteredEvent = false, m_hasPlayerReceivedFinalReward = false;
    int64_t m_timeOfEventEnd = 0;  // Unix seconds
    int m_cumulativeScore = -1;

    void Describe(auto& a) {
        a(m_leaderboardKey, {0});
        a(m_hasPlayerEnteredEvent, {1});
        a(m_timeOfEventEnd, {.key = 2, .asText = true});
        a(m_hasPlayerReceivedFinalReward, {3});
        a(m_rawJson, {4});
        a(m_cumulativeScore, {.key = 5, .since = 2, .orZero = true});
    }
};

/// What the ship in the camp asks for, and what it gives.
struct SaveData_DailyQuest {
    static constexpr int Format = 1;
    int numOfTimesPlayerEnteredCamp = 0, numOfQuestsCompleted = 0;
    bool isEnabled = false, hasFeature = false, playerHasLookedAtQuest = false;
    int64_t lastRefreshTime = 0;  // a file time
    std::string previousQuestId;

    bool hasActiveQuest = false;  // the rest describes it
    std::string questId, questTextKey, requestedItemId, rewardedItemId, bonusItemId;
    int requestedItemCount = 0, collectedItemCount = 0, rewardItemCount = 0, bonusItemCount = 0;
    float bonusChance = 0;  // percent

    void Describe(auto& a) {
        a.Version(Format, {-1});
        a(numOfTimesPlayerEnteredCamp, {0});
        a(numOfQuestsCompleted, {1});
        a(isEnabled, {2});
        a(hasFeature, {3});
        a(playerHasLookedAtQuest, {4});
        a(lastRefreshTime, {.key = 5, .asText = true});
        a(previousQuestId, {6});
        a(hasActiveQuest, {7});
        if (!hasActiveQuest) return;
        a(questId, {8});
        a(questTextKey, {9});
        a(requestedItemId, {10});
        a(requestedItemCount, {11});
        a(collectedItemCount, {12});
        a(rewardedItemId, {13});
        a(rewardItemCount, {14});
        a(bonusChance, {15});
        a(bonusItemId, {16});
        a(bonusItemCount, {17});
    }
};

/// Has its own file.
struct SaveData_EventCharger {
    static constexpr const char* FileId = "EventChargerOrder";
    static constexpr int Format = 1;
    std::string m_orders;  // the current ones, as JSON

    void Describe(auto& a) { a(m_orders, {0}); }
};
