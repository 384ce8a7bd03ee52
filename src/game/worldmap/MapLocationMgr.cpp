#include "worldmap/MapLocationMgr.h"

#include <algorithm>
#include <cmath>

#include "data/FileUtils.h"
#include "engine/drawing/Sprite.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "worldmap/MapLocationFile.h"

// ---- How they look ----

void MapLocationDisplayDefinitions::MapLocationDisplayDefinition::Describe(
    Fields<MapLocationDisplayDefinition>& fields) {
    using T = MapLocationDisplayDefinition;
    fields.Add<&T::Icon>().Add<&T::WonIcon>();
    fields.Add<&T::Position>().Add<&T::Scale>();
}
void MapLocationDisplayDefinitions::Describe(Fields<MapLocationDisplayDefinitions>& fields) {
    fields.Add<&MapLocationDisplayDefinitions::DisplayDefinitions>();
}
MapLocationDisplayDefinitions MapLocationDisplayDefinitions::Load() {
    return Resources::LoadSettings<MapLocationDisplayDefinitions>("config/MapLocationDisplayDefinition")
        .value_or(MapLocationDisplayDefinitions());
}
void MapLocationChallengeDisplayDefinitions::MapLocationChallengeDefinition::Describe(
    Fields<MapLocationChallengeDefinition>& fields) {
    using T = MapLocationChallengeDefinition;
    fields.Add<&T::Icon>().Add<&T::IconColor>();
}
void MapLocationChallengeDisplayDefinitions::Describe(
    Fields<MapLocationChallengeDisplayDefinitions>& fields) {
    fields.Add<&MapLocationChallengeDisplayDefinitions::ChallengeDefinitions>();
}

// ---- A place ----

int MapLocationDefinition::DeadLevel() const {
    const NecessaryLevelData* level = ActiveLevelData();
    return ImmuneToDeath || !level ? 0 : level->GetMapLocationDeadLevel();
}
void MapLocationDefinition::SetMoveToMode(Vector2 start, Vector2 end) {
    from = start;
    to = end;
    IsMoving = true;
}

// ---- All of them ----

void MapLocationMgr::Init(int startLocation, int worldLocationSpace, int locationHalfSize,
                          const std::string& mapName) {
    StartLocation = startLocation;
    WorldLocationSpace = std::max(worldLocationSpace, 1);
    LocationHalfSize = locationHalfSize;
    LocationsInMap.Clear();
    _mapLocations.clear();
    ChallengeDisplayDefinitions = Resources::LoadSettings<MapLocationChallengeDisplayDefinitions>(
                                      "config/MapLocationChallengeDisplayDefinition")
                                      .value_or(MapLocationChallengeDisplayDefinitions());

    std::string path = FileUtils::Instance()->GetFilePath(MapLocationFile::PathOf(mapName));
    MapLocationFile file = MapLocationFile::FromBytes(Files::Read(path));
    std::vector<std::vector<Location>> buckets(file.buckets.size());
    Location highest, highestUnlocked, newestToWin;
    int highestLevelId = 0;
    for (size_t i = 0; i < buckets.size(); ++i)
        for (const MapLocationFile::Location& each : file.buckets[i]) {
            Location location = buckets[i].emplace_back(Make<MapLocationDefinition>());
            location->LevelId = each.LevelId;
            location->LevelIdChallenge = each.LevelIdChallenge;
            location->Position = {each.x, each.y};
            location->SpriteIndex = each.SpriteIndex;
            const NecessaryLevelData* regular = location->Regular();
            if (!regular || (location->HasChallengeLevel() && !location->Challenge()))
                throw FormatError(mapName + " has a place for a level that doesn't exist: " + each.LevelId +
                                  " " + each.LevelIdChallenge);
            location->ImmuneToDeath =
                location->IsAHomeArea() || location->IsSecret() || location->HasActiveChallenge();
            if (location->IsAHomeArea()) HomeLocation = location;
            if (!location->ActiveLevelData()->IsTest && !location->IsSecret()) {
                auto isFarther = [&](const Location& other) { return !other || each.x > other->Position.x; };
                bool isOpen = location->IsUnlocked(), isWon = location->ActiveLevelData()->EverCompleted();
                if (isFarther(highest)) highest = location;
                if (isOpen && isFarther(highestUnlocked)) highestUnlocked = location;
                if (isOpen && !isWon && !location->IsAHomeArea() && isFarther(newestToWin))
                    newestToWin = location;
            }
            if (location->IsUnlocked()) highestLevelId = std::max(highestLevelId, regular->LevelChainNumber);
        }
    _mapLocations = std::move(buckets);
    if (highest) _highestLevelLocation = highest;
    if (highestUnlocked) HighestUnlockLevel = highestUnlocked;
    NewestToWin = newestToWin;
    LevelDataManager::SetHighestLevelId(highestLevelId);
}

List<MapLocationMgr::Location> MapLocationMgr::GetLocationsInBounds(float minX, float maxX) const {
    auto bucketAt = [&](float x) {
        return std::max(0, ToInt(std::floor((x - float(StartLocation)) / float(WorldLocationSpace))));
    };
    float left = minX - float(LocationHalfSize), right = maxX + float(LocationHalfSize);
    int last = std::min(bucketAt(right), int(_mapLocations.size()) - 1);
    List<Location> found;
    for (int bucket = bucketAt(left); bucket <= last; ++bucket)
        for (const Location& location : _mapLocations[size_t(bucket)])
            if (left <= location->Position.x && location->Position.x <= right) found.Add(location);
    return found;
}

void MapLocationMgr::UpdateLocations(float minX, float maxX) {
    List<Location> visible = GetLocationsInBounds(minX, maxX);
    for (const Location& shown : List(LocationsInMap.Items()))
        if (!visible.Remove(shown) && !shown->IsMoving) LocationsInMap.Remove(shown);
    for (const Location& location : visible) LocationsInMap.Add(location);
}

MapLocationMgr::Location MapLocationMgr::GetLocationForLevelID(const std::string& levelId) const {
    if (levelId.empty()) return nullptr;  // most places have no challenge
    for (const std::vector<Location>& bucket : _mapLocations)
        for (const Location& location : bucket)
            if (location->LevelId == levelId || location->LevelIdChallenge == levelId) return location;
    return nullptr;
}

bool MapLocationMgr::HasCompletedLevelPath() const {
    return _highestLevelLocation && _highestLevelLocation->ActiveLevelData()->EverCompleted();
}
