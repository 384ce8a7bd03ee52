#pragma once
#include <string>

struct NecessaryLevelData;

/// The levels of a place on the world map: a regular one and perhaps a challenge, which is offered until all
/// its stages are won. Says which of the two the place offers, and whether the player may go there.
struct LocationLevels {
    std::string LevelId, LevelIdChallenge;

    bool HasRegularLevel() const { return !LevelId.empty(); }
    bool HasChallengeLevel() const { return !LevelIdChallenge.empty(); }
    bool IsAHomeArea() const;
    /// Its challenge counts: they can be switched off.
    bool HasActiveChallenge() const;
    const std::string& ActiveLevelID() const;

    // What is known of them; null for a level that is in no table.
    const NecessaryLevelData* Regular() const;
    const NecessaryLevelData* Challenge() const;
    const NecessaryLevelData* ActiveLevelData() const;

    bool IsSecret() const;
    bool IsUnlocked() const;
    /// Won, be it the challenge.
    bool ShouldActivateChildrenOnMap() const;
    bool StartsVisibleOnMap() const;
    /// On the first map version only what is unlocked; on the second all but secrets.
    bool ShouldBeVisible() const;
};
