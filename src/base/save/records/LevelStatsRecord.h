#pragma once
#include <string>
#include <vector>

#include "save/records/Saved.h"

/// How often a level was played, and how well. Its file is "LEVEL_stats".
struct SaveData_LevelStats {
    static constexpr int Format = 6;
    int m_timesWon = 0, m_timesLost = 0, m_maxStarsAchieved = 0, m_highScore = 0;
    float m_bestTime = 0;  // seconds
    int m_timesWonSinceLastReward = 0, m_numProgressRewardsCollected = 0;
    int m_timesExitedWithoutEnd = 0;
    std::string m_eventID;              // the event that these numbers belong to
    std::string m_eventCurrencyOrders;  // not yet confirmed by the server

    void Describe(auto& a) {
        constexpr int none = Saved::k_notInTree;
        a(m_timesWon, {0});
        a(m_timesLost, {1});
        a(m_maxStarsAchieved, {2});
        a(m_highScore, {3});
        a(m_bestTime, {4});
        std::vector<std::string> dropped;
        int droppedCount = 0;
        a(dropped, {.key = none, .until = 2, .marked = true});
        a(droppedCount, {.key = none, .until = 2});
        a(m_timesWonSinceLastReward, {.key = 5, .since = 2});
        a(m_numProgressRewardsCollected, {.key = 6, .since = 2});
        if (a.isReader && !a.isTree) m_timesExitedWithoutEnd = 1;  // older forms didn't count this
        a(m_timesExitedWithoutEnd, {.key = 7, .since = 4});
        a(m_eventID, {.key = 8, .since = 5});
        a(m_eventCurrencyOrders, {.key = 9, .since = 6});
    }
};
