#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Fields.h"

/// The places of a world map as they are packaged, in buckets along the map, so that a part of it is found
/// without looking at all of them.
struct MapLocationFile {
    static constexpr int k_start = -900, k_bucketWidth = 1775;  // in map units
    struct Location {
        float x = 0, y = 0;  // in map units
        LevelName LevelId, LevelIdChallenge;
        int SpriteIndex = -1;
        static void Describe(Fields<Location>& fields);
    };
    std::vector<std::vector<Location>> buckets;

    /// Into the bucket where it lies.
    void Add(const Location& location);

    static std::string PathOf(const std::string& mapName) { return mapName + "/MapLocation.bytes"; }
    /// Throws a `FormatError` for bytes that are no such file.
    static MapLocationFile FromBytes(std::string_view bytes);
    std::string ToBytes() const;
};
