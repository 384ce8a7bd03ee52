#pragma once
#include "foundation/TimeStamp.h"
#include "save/records/RecordCodec.h"
#include "save/records/TimeRecords.h"

// What the player has seen, discovered and done.

/// Its file is "Tutorial".
struct SaveData_Tutorial {
    static constexpr int Format = 1;
    std::vector<std::string> m_tipsShownBefore;

    void Describe(auto& a) { a(m_tipsShownBefore, {0}); }
};

/// What is known about the kinds of objects, by name. Its file is "_ObjectDefState".
struct SaveData_ObjectDefState {
    static constexpr int Format = 2;
    std::vector<std::string> m_discoveredItems, m_justDiscoveredItems, m_everTappedForTapArrows;

    void Describe(auto& a) {
        a(m_discoveredItems, {.key = 0, .marked = true});
        a(m_justDiscoveredItems, {.key = 1, .marked = true});
        a(m_everTappedForTapArrows, {.key = 2, .since = 2, .marked = true});
    }
};

/// The breeds of the collection book. Its file is "DragonBook".
struct SaveData_DragonBook {
    static constexpr int Format = 1;
    std::vector<std::string> seenBreeds, discoveredBreeds;

    void Describe(auto& a) {
        a(seenBreeds, {0});
        a(discoveredBreeds, {1});
        if (a.isTree && a.isReader) TakeOverOldNames();
    }

private:
    void TakeOverOldNames();
};

/// The eggs in the egg bank, by their names. Its file is "EggBank".
struct SaveData_EggBank {
    static constexpr int Format = 0;
    std::vector<std::string> CollectedEggs;

    void Describe(auto& a) { a(CollectedEggs, {0}); }
};

/// The state of the camp. Its file is "_homeStats".
struct SaveData_HomeStats {
    static constexpr int Format = 2;
    int m_dragonPower = 0;
    int m_unhealedLand = 0, m_healedLand = 0, m_fogTilesLeft = 0;  // cells
    int m_runningScore = 0, m_starsEarned = 0;
    std::string m_bestDragon1, m_bestDragon2, m_bestDragon3;
    int m_homeSleepDiscount = 1;
    std::string m_bestHomeId = "MonsterHouse_1";

    void Describe(auto& a) {
        a(m_dragonPower, {0});
        a(m_unhealedLand, {1});
        a(m_healedLand, {2});
        a(m_fogTilesLeft, {3});
        a(m_runningScore, {4});
        a(m_bestDragon1, {5});
        a(m_bestDragon2, {6});
        a(m_bestDragon3, {7});
        a(m_starsEarned, {8});
        a(m_homeSleepDiscount, {.key = 9, .since = 2});
        a(m_bestHomeId, {.key = 10, .since = 2});
    }
};

/// What the player has spent, and which milestones were reported. Its file is "_InnerMetrics".
struct SaveData_InnerMetrics {
    static constexpr int Format = 7;
    int GemsSpent = 0, GemsPurchased = 0, NumPurchasesMade = 0, NumAdsWatched = 0;
    int DollarsSpent = 0, DollarsSpentVerified = 0, chestOpenWithGem = 0;
    bool MetricsOn = true, HasEverFailedIapVerification = false;
    SaveData_TimeStamp TimeStamp_FirstSession = TimeStamp().GetSaveDataObject();
    std::optional<SaveData_TimeStamp> TimeStamp_MostRecentSpend;
    SaveData_TimeStamp TimeStamp_MostRecentAdDialog = TimeStamp().GetSaveDataObject();
    bool eventSentLevel1Complete = false, eventSentLevel5Complete = false, eventSentLevel10Complete = false,
         eventSentLevel20Complete = false, eventSentLevel30Complete = false,
         eventSentLevel100Complete = false, eventSentFirstPurchase = false, eventSentDay7 = false,
         eventSentDay30 = false, eventSentHomeUnlocked = false, eventSent5PlusChestsOpenedWithGem = false,
         eventSent7PlusChestsOpenedWithGem = false;

    void Describe(auto& a) {
        a(GemsSpent, {0});
        a(GemsPurchased, {1});
        a(NumPurchasesMade, {2});
        a(NumAdsWatched, {3});
        a(MetricsOn, {.key = 4});
        a(TimeStamp_FirstSession, {.key = 5});
        if (a.isTree) {
            a(TimeStamp_MostRecentSpend, {6});
        } else if (NumPurchasesMade > 0) {
            SaveData_TimeStamp spend;
            if (!a.isReader) spend = MostRecentSpend();
            a(spend, {6});
            if (a.isReader) TimeStamp_MostRecentSpend = spend;
        }
        a(TimeStamp_MostRecentAdDialog, {.key = 7, .since = 2});
        a(DollarsSpent, {.key = 9, .since = 3});
        a(HasEverFailedIapVerification, {.key = 8, .since = 3});
        a(eventSentLevel10Complete, {.key = 12, .since = 4});
        a(eventSentLevel20Complete, {.key = 10, .since = 4});
        a(eventSentLevel30Complete, {.key = 11, .since = 4});
        a(eventSentLevel100Complete, {.key = 13, .since = 4});
        a(eventSentFirstPurchase, {.key = 14, .since = 4});
        a(eventSentDay30, {.key = 15, .since = 4});
        a(eventSentDay7, {.key = 16, .since = 4});
        a(DollarsSpentVerified, {.key = 17, .since = 5});
        a(eventSentLevel1Complete, {.key = 18, .since = 6});
        a(eventSentLevel5Complete, {.key = 19, .since = 6});
        a(eventSentHomeUnlocked, {.key = 20, .since = 6});
        a(chestOpenWithGem, {.key = 21, .since = 7});
        a(eventSent5PlusChestsOpenedWithGem, {.key = 22, .since = 7});
        a(eventSent7PlusChestsOpenedWithGem, {.key = 23, .since = 7});
        // If nothing was verified, half of the spending counts as verified.
        if (a.isReader && !a.isTree && a.Version(Format, {}) >= 5 && DollarsSpentVerified == 0)
            DollarsSpentVerified = DollarsSpent / 2;
    }

private:
    SaveData_TimeStamp MostRecentSpend() const;  // now (reported) if it wasn't stored
};
