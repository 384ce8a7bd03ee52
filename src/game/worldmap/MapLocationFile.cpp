#include "worldmap/MapLocationFile.h"

#include <algorithm>

#include "data/RowReader.h"
#include "foundation/ByteReader.h"

namespace {
// Numbers of 16 bits have a compact form of their own.
int ReadShort(ByteReader& bytes) {
    uint8_t head = bytes.Byte();
    if (head < 0x80) return head;
    if (head < 0xc0) return (head & 0x3f) << 8 | bytes.Byte();
    if (head != 0xff) throw FormatError("a short number has a wrong first byte");
    uint8_t high = bytes.Byte();
    return int16_t(high << 8 | bytes.Byte());
}
void WriteShort(ByteWriter& bytes, int value) {
    if (value < 0 || value >= 0x4000) {
        bytes.Value(uint8_t(0xff));
        bytes.Value(uint8_t(value >> 8));
    } else if (value >= 0x80) {
        bytes.Value(uint8_t(0x80 | value >> 8));
    }
    bytes.Value(uint8_t(value));
}
}  // namespace

void MapLocationFile::Location::Describe(Fields<Location>& fields) {
    fields.Add("LevelID", &Location::LevelId).Add("ChallengeID", &Location::LevelIdChallenge);
    fields.Add("X", &Location::x).Add("Y", &Location::y).Add("Icon", &Location::SpriteIndex);
}

void MapLocationFile::Add(const Location& location) {
    size_t bucket = size_t(std::max(0.f, (location.x - k_start) / k_bucketWidth));
    if (buckets.size() <= bucket) buckets.resize(bucket + 1);
    buckets[bucket].push_back(location);
}

MapLocationFile MapLocationFile::FromBytes(std::string_view data) {
    ByteReader bytes(data);
    MapLocationFile file;
    file.buckets.resize(size_t(bytes.Count(bytes.CompactUInt())));
    for (std::vector<Location>& bucket : file.buckets) {
        bucket.resize(size_t(bytes.Count(bytes.CompactUInt())));
        for (Location& location : bucket) {
            location.x = bytes.Float();
            location.y = bytes.Float();
            location.LevelId.assign(bytes.CompactText());
            location.LevelIdChallenge.assign(bytes.CompactText());
            location.SpriteIndex = ReadShort(bytes);
        }
    }
    return file;
}

std::string MapLocationFile::ToBytes() const {
    ByteWriter bytes;
    bytes.CompactUInt(uint32_t(buckets.size()));
    for (const std::vector<Location>& bucket : buckets) {
        bytes.CompactUInt(uint32_t(bucket.size()));
        for (const Location& location : bucket) {
            bytes.Value(location.x);
            bytes.Value(location.y);
            bytes.CompactText(location.LevelId);
            bytes.CompactText(location.LevelIdChallenge);
            WriteShort(bytes, location.SpriteIndex);
        }
    }
    return bytes.Bytes();
}
