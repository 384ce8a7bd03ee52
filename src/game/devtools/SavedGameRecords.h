#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/JsonCodec.h"

/// A saved game with its metadata, from when developers could look at those kept by a server.
namespace savedgames {

struct GameMetadata {
    std::string date;
    int64_t stars = 0, dragonPower = 0;

    static void Describe(Fields<GameMetadata>& fields) {
        fields.Add<&GameMetadata::date>().Add<&GameMetadata::stars>().Add<&GameMetadata::dragonPower>();
    }
};

struct GameData {
    std::string save, metadata;  // metadata is JSON

    /// Empty if it can't be read.
    GameMetadata GetMetadata() const { return FromJsonText<GameMetadata>(metadata).value_or(GameMetadata()); }
    static void Describe(Fields<GameData>& fields) {
        fields.Add<&GameData::save>().Add<&GameData::metadata>();
    }
};

struct RowId {
    std::string value;
    static void Describe(Fields<RowId>& fields) { fields.Add<&RowId::value>(); }
};

struct CloudSaveRow {
    std::string key, value;
    static void Describe(Fields<CloudSaveRow>& fields) {
        fields.Add<&CloudSaveRow::key>().Add<&CloudSaveRow::value>();
    }
};

/// The player's ids at other services, and the save's id.
struct IdMappings {
    std::string quillUserId, tesselUserId, cloudSaveGameDataId;
    static void Describe(Fields<IdMappings>& fields) {
        fields.Add<&IdMappings::quillUserId>()
            .Add<&IdMappings::tesselUserId>()
            .Add<&IdMappings::cloudSaveGameDataId>();
    }
};

struct Row {
    RowId id;
    GameData gameData;
    float createdAt = 0, updatedAt = 0;
    IdMappings idMappings;

    static void Describe(Fields<Row>& fields) {
        fields.Add<&Row::id>().Add<&Row::gameData>().Add<&Row::createdAt>().Add<&Row::updatedAt>();
        fields.Add<&Row::idMappings>();
    }
};

}  // namespace savedgames
