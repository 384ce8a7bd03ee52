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
        Ptr<Sprite> Icon, WonIcon;  // before and after it was won
        Vector2 Position, Scale{1, 1};
        static void Describe(Fields<MapLocationDisplayDefinition>& fields);
    };
    std::vector<MapLocationDisplayDefinition> DisplayDefinitions;

    static MapLocationDisplayDefinitions Load();
    static void Describe(Fields<MapLocationDisplayDefinitions>& fields);
};
/// The trophies of challenges, by how often they were won: never, once, twice, for good.
struct MapLocationChallengeDisplayDefinitions {
    struct MapLocationChallengeDefinition {
        Ptr<Sprite> Icon;
        Color IconColor;
        static void Describe(Fields<MapLocationChallengeDefinition>& fields);
    };
    std::vector<MapLocationChallengeDefinition> ChallengeDefinitions;

    static void Describe(Fields<MapLocationChallengeDisplayDefinitions>& fields);
};

/// A place of the world map, whether it is in view or not. What happens to it is told to its view, if it has
/// one.
class MapLocationDefinition : public Object, public LocationLevels {
public:
    Vector2 Position;  // in map units
    int SpriteIndex = -1;
    bool ImmuneToDeath = false;

    int DeadLevel() const;

    /// A place that was just unlocked stays hidden until its parent lets it out.
    Observable<bool> HideProperty = false;
    Observable<bool> IsMoving = false;
    Vector2 from, to;
    void SetMoveToMode(Vector2 start, Vector2 end);
    void SetMoveToComplete() { IsMoving = false; }

    // Told to its view once, whenever it has one.
    Observable<bool> IsNewlyCompleted = false;    // a level was won for the first time
    Observable<bool> IsInProgressHidden = false;  // its save is gone
};

/// All places of the world that the player is in, and those that are in view.
class MapLocationMgr {
public:
    using Location = Shared<MapLocationDefinition>;

    static MapLocationMgr& Ins() { return Static<MapLocationMgr>(); }

    int StartLocation = 0;       // where the first bucket begins, in map units
    int WorldLocationSpace = 1;  // how wide each is
    int LocationHalfSize = 0;
    Location HighestUnlockLevel;  // the one farthest to the right, without tests and secrets
    Location NewestToWin;         // the same of those that were never won; none when all were
    Location HomeLocation;
    ObservableList<Location> LocationsInMap;  // those in view
    MapLocationChallengeDisplayDefinitions ChallengeDisplayDefinitions;

    /// Reads the places of a map. Fails when their file is missing or damaged, or names a level that doesn't
    /// exist. A map without a camp keeps that of the map before.
    void Init(int startLocation, int worldLocationSpace, int locationHalfSize, const std::string& mapName);
    /// Brings `LocationsInMap` in line with what is in view.
    void UpdateLocations(float minX, float maxX);
    List<Location> GetLocationsInBounds(float minX, float maxX) const;
    /// By its level or by its challenge; none for what is not on this map.
    Location GetLocationForLevelID(const std::string& levelId) const;
    /// The last level of the path has been won.
    bool HasCompletedLevelPath() const;

private:
    std::vector<std::vector<Location>> _mapLocations;
    Location _highestLevelLocation;
};
