#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Fields.h"

/// The places of a world map in packaged form, in buckets along the map, so that a section can be found
/// without checking all of them.
struct MapLocationFile {
    static constexpr int k_start = -900, k_bucketWidth = 1775;  // in map units
    struct Location {
        float x = 0, y = 0;  // in map units
        LevelName LevelId, LevelIdChallenge;
        int SpriteIndex = -1;
        static void Describe(Fields<Location>& fields);
    };
    std::vector<std::vector<Location>> buckets;

    /// Adds it to the bucket for its position.
    void Add(const Location& location);

    static std::string PathOf(const std::string& mapName) { return mapName + "/MapLocation.bytes"; }
    /// Throws `FormatError` if the bytes aren't such a file.
    static MapLocationFile FromBytes(std::string_view bytes);
    std::string ToBytes() const;
};
