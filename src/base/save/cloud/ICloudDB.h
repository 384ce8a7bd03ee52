#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "engine/text/DateTime.h"
#include "save/store/SaveDataConvert.h"

/// What a player wants to know of a save before he decides about it.
struct ZoSaveMetaData {
    int64_t date = 0;  // when it was made, in Unix seconds; 0 when nobody knows
    int stars = 0, dragonPower = 0;
    std::string appVersion;  // that made it
    std::string friendTag;   // of its player
    std::string attempt;     // to send it; the same until an answer comes

    static ZoSaveMetaData OfPresentSave();
    /// It can't be taken before an update.
    bool IsFromNewerGame() const;
    std::string ToString() const;  // for developers
    static void Describe(Fields<ZoSaveMetaData>& fields) {
        using M = ZoSaveMetaData;
        fields.Add<&M::date>().Add<&M::stars>().Add<&M::dragonPower>();
        fields.Add<&M::appVersion>().Add<&M::friendTag>().Add<&M::attempt>();
    }
};

/// What came of an upload or a download.
struct CloudAnswer {
    bool isDone = false;
    bool hasFailed = false;             // else a save was refused, or the player has to choose
    std::string message;                // for the player
    std::string version;                // of the save that lies in the cloud now
    std::vector<ZoKeyValuePair> files;  // that came
    /// An upload sent nothing: another save lies there than the one that was to be replaced. A download
    /// brought nothing: the save is from a newer game.
    std::optional<ZoSaveMetaData> other;
};

/// A place outside this device that keeps one whole save for each player.
struct ICloudDB : Object {
    virtual DateTime requestNetworkTime();
    /// Puts the present save in the place of that version. An empty one stands for no save.
    virtual Task<CloudAnswer> SaveAll(std::string version) = 0;
    virtual Task<CloudAnswer> ReadSaveFile() = 0;

protected:
    /// The present save as it is sent, or why it isn't worth its place in the cloud.
    struct Packed {
        std::string refusal;
        ZoSaveMetaData summary;
        SaveDataConvert::Blob blob;
    };
    static Task<Packed> PackPresentSave();
    /// What came, for the player.
    static CloudAnswer Received(const std::string& bytes, std::string version);
};
