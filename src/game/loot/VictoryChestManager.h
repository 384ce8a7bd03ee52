#pragma once
#include <array>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"

class MatchObjectDefinition;

ENUM(VictoryChestState, Empty, Locked, Unlocking, Ready)

/// A place in the chest room. A chest opens so many hours after the player has begun it, also while the game
/// is closed.
class VictoryChestVO {
public:
    static constexpr const char* k_Empty = "Empty";

    std::string m_chestPrefabName = k_Empty;
    DateTime m_timeUnlockStarted = DateTime::UtcNow();
    bool m_hasStartedUnlocking = false;

    VictoryChestState GetState() const;
    Ptr<MatchObjectDefinition> Definition() const;
    int TimeToUnlock() const;                  // seconds, in all
    int TimeToUnlockInSeconds() const;         // that are left
    float GetRemainingTimePercentage() const;  // 0 to 1, of what has passed

private:
    double TimeLeft() const;
};

/// The chests that the player won and that are not yet open, three at most. He begins to open one at a time;
/// gems open any of them at once.
struct VictoryChestManager {
    static constexpr int chestCount = 3;
    struct Statics {
        std::array<VictoryChestVO, chestCount> chestsInventory;
        Event<> UpdatedChests;
    };
    static Statics& S() { return Static<Statics>(); }
    static VictoryChestVO& At(int chest) { return S().chestsInventory.at(size_t(chest)); }
    static bool FeatureIsActive();

    /// How good chests are now, 0 to 2: by the land that lives in the camp.
    static int GetCurrentTierIndex();
    static bool IsThereFreeSpace() { return NumberOfOccupiedSlots() < chestCount; }
    static int NumberOfOccupiedSlots();
    static bool IsUnlockingInProgress() { return GetChestCurrentlyUnlocking(); }
    static const VictoryChestVO* GetChestCurrentlyUnlocking();  // null for none

    static void AddNewChestToInventory(const std::string& prefabName);
    static void StartUnlocking(int chest);
    /// Its place is free again, and the chest in the camp or on its way there. Both are on disk together.
    static void CollectChest(int chest, bool isSkipped);
    /// Asks nothing. False when the player hasn't the gems.
    static bool TryOpenForGems(int chest);
    /// For developers: all places are empty.
    static void DeleteChestsInventory();
    /// For developers: what opens is done in 30 s.
    static void Debug_ReduceUnlockTimeInUnlockingChest();

    /// "1 h 59 min 58 s", "58 s".
    static std::string FormatTimeSpanWithUnits(int seconds);
    static std::string FormatHours(int seconds);
    static void Register();
};
