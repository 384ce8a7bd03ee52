#pragma once
#include <array>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"

class MatchObjectDefinition;

ENUM(VictoryChestState, Empty, Locked, Unlocking, Ready)

/// A place in the chest room. A chest opens a number of hours after the player has started it, even
/// while the game is closed.
class VictoryChestVO {
public:
    static constexpr const char* k_Empty = "Empty";

    std::string m_chestPrefabName = k_Empty;
    DateTime m_timeUnlockStarted = DateTime::UtcNow();
    bool m_hasStartedUnlocking = false;

    VictoryChestState GetState() const;
    Ptr<MatchObjectDefinition> Definition() const;
    int TimeToUnlock() const;                  // in seconds, altogether
    int TimeToUnlockInSeconds() const;         // in seconds, remaining
    float GetRemainingTimePercentage() const;  // the share that has passed, 0 to 1

private:
    double TimeLeft() const;
};

/// The chests that the player won and hasn't opened yet, three at most. They are unlocked one at a time; gems
/// open any of them at once.
struct VictoryChestManager {
    static constexpr int chestCount = 3;
    struct Statics {
        std::array<VictoryChestVO, chestCount> chestsInventory;
        Event<> UpdatedChests;
    };
    static Statics& S() { return Static<Statics>(); }
    static VictoryChestVO& At(int chest) { return S().chestsInventory.at(size_t(chest)); }
    static bool FeatureIsActive();

    /// How good chests currently are, 0 to 2: depends on how much of the camp's land is alive.
    static int GetCurrentTierIndex();
    static bool IsThereFreeSpace() { return NumberOfOccupiedSlots() < chestCount; }
    static int NumberOfOccupiedSlots();
    static bool IsUnlockingInProgress() { return GetChestCurrentlyUnlocking(); }
    static const VictoryChestVO* GetChestCurrentlyUnlocking();  // null if there is none

    static void AddNewChestToInventory(const std::string& prefabName);
    static void StartUnlocking(int chest);
    /// Frees its place, and sends the chest to the camp. Both are saved together.
    static void CollectChest(int chest, bool isSkipped);
    /// Doesn't ask first. False if the player can't afford it.
    static bool TryOpenForGems(int chest);
    /// For developers: empties all places.
    static void DeleteChestsInventory();
    /// For developers: reduces the remaining time to 30 s.
    static void Debug_ReduceUnlockTimeInUnlockingChest();

    /// "1 h 59 min 58 s", "58 s".
    static std::string FormatTimeSpanWithUnits(int seconds);
    static std::string FormatHours(int seconds);
    static void Register();
};
