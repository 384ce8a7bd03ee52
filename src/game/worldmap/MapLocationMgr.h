#pragma once
#include <vector>

#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "worldmap/LocationLevels.h"

class Sprite;
template <class T>
class Fields;

/// How the places look: each names its icon by number.
struct MapLocationDisplayDefinitions {
    struct MapLocationDisplayDefinition {
        Ptr<Sprite> Icon, WonIcon;  // before and after a win
        Vector2 Position, Scale{1, 1};
        static void Describe(Fields<MapLocationDisplayDefinition>& fields);
    };
    std::vector<MapLocationDisplayDefinition> DisplayDefinitions;

    static MapLocationDisplayDefinitions Load();
    static void Describe(Fields<MapLocationDisplayDefinitions>& fields);
};
/// The trophies for challenges, by number of wins: none, one, two, all.
struct MapLocationChallengeDisplayDefinitions {
    struct MapLocationChallengeDefinition {
        Ptr<Sprite> Icon;
        Color IconColor;
        static void Describe(Fields<MapLocationChallengeDefinition>& fields);
    };
    std::vector<MapLocationChallengeDefinition> ChallengeDefinitions;

    static void Describe(Fields<MapLocationChallengeDisplayDefinitions>& fields);
};

/// A place on the world map, whether it is in view or not. Its view, if any, is told about changes.
class MapLocationDefinition : public Object, public LocationLevels {
public:
    Vector2 Position;  // in map units
    int SpriteIndex = -1;
    bool ImmuneToDeath = false;

    int DeadLevel() const;

    /// A newly unlocked place stays hidden until its parent reveals it.
    Observable<bool> HideProperty = false;
    Observable<bool> IsMoving = false;
    Vector2 from, to;
    void SetMoveToMode(Vector2 start, Vector2 end);
    void SetMoveToComplete() { IsMoving = false; }

    // Shown once, as soon as it has a view.
    Observable<bool> IsNewlyCompleted = false;    // a level was won for the first time
    Observable<bool> IsInProgressHidden = false;  // its save was deleted
};

/// All places of the player's current world, and those in view.
class MapLocationMgr {
public:
    using Location = Shared<MapLocationDefinition>;

    static MapLocationMgr& Ins() { return Static<MapLocationMgr>(); }

    int StartLocation = 0;       // start of the first bucket, in map units
    int WorldLocationSpace = 1;  // width of a bucket
    int LocationHalfSize = 0;
    Location HighestUnlockLevel;  // the rightmost one, except tests and secrets
    Location NewestToWin;         // the same among those never won; none if all were
    Location HomeLocation;
    ObservableList<Location> LocationsInMap;  // those in view
    MapLocationChallengeDisplayDefinitions ChallengeDisplayDefinitions;

    /// Reads the places of a map. Fails if their file is missing or damaged, or refers to an unknown level. A
    /// map without a camp keeps that of the previous map.
    void Init(int startLocation, int worldLocationSpace, int locationHalfSize, const std::string& mapName);
    /// Updates `LocationsInMap` to match the view.
    void UpdateLocations(float minX, float maxX);
    List<Location> GetLocationsInBounds(float minX, float maxX) const;
    /// By its level or its challenge; none if it isn't on this map.
    Location GetLocationForLevelID(const std::string& levelId) const;
    /// Whether the last level of the route has been won.
    bool HasCompletedLevelPath() const;

private:
    std::vector<std::vector<Location>> _mapLocations;
    Location _highestLevelLocation;
};
