#pragma once
#include <string>

struct NecessaryLevelData;

/// The levels of a place on the world map: a regular one and perhaps a challenge, which is offered until it
/// is won three times. Says which of the two the place offers, and whether the player may go there.
struct LocationLevels {
    std::string LevelId, LevelIdChallenge;

    bool HasRegularLevel() const { return !LevelId.empty(); }
    bool HasChallengeLevel() const { return !LevelIdChallenge.empty(); }
    bool IsAHomeArea() const;
    const std::string& ActiveLevelID() const;

    // What is known of them; null for a level that is in no table.
    const NecessaryLevelData* Regular() const;
    const NecessaryLevelData* Challenge() const;
    const NecessaryLevelData* ActiveLevelData() const;

    bool IsSecret() const;
    bool IsUnlocked() const;
    /// On the first map version only what is unlocked; on the second all but secrets.
    bool ShouldBeVisible() const;
};
