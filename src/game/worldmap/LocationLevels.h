#pragma once
#include <string>

struct NecessaryLevelData;

/// The levels of a place on the world map: a regular one and perhaps a challenge, which is offered until all
/// its stages are won. Decides which of them is offered, and whether the player can go there.
struct LocationLevels {
    std::string LevelId, LevelIdChallenge;

    bool HasRegularLevel() const { return !LevelId.empty(); }
    bool HasChallengeLevel() const { return !LevelIdChallenge.empty(); }
    bool IsAHomeArea() const;
    /// Whether it has a challenge, and challenges are on.
    bool HasActiveChallenge() const;
    const std::string& ActiveLevelID() const;

    // The player's data for them; null if no table has the level.
    const NecessaryLevelData* Regular() const;
    const NecessaryLevelData* Challenge() const;
    const NecessaryLevelData* ActiveLevelData() const;

    bool IsSecret() const;
    bool IsUnlocked() const;
    /// Whether a level was won here, even the challenge.
    bool ShouldActivateChildrenOnMap() const;
    bool StartsVisibleOnMap() const;
    /// In the first version of the map, only unlocked places; in the second, all except locked secrets.
    bool ShouldBeVisible() const;
};
