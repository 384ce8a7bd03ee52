#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "engine/text/DateTime.h"
#include "save/store/SaveDataConvert.h"

/// What players want to know about a save before deciding about it.
struct ZoSaveMetaData {
    int64_t date = 0;  // when it was made, in Unix seconds; 0 if unknown
    int stars = 0, dragonPower = 0;
    std::string appVersion;  // the version that made it
    std::string friendTag;   // the player's
    std::string attempt;     // identifies the upload; stays the same until there is an answer

    static ZoSaveMetaData OfPresentSave();
    /// If so, it can't be used before an update.
    bool IsFromNewerGame() const;
    std::string ToString() const;  // for developers
    static void Describe(Fields<ZoSaveMetaData>& fields) {
        using M = ZoSaveMetaData;
        fields.Add<&M::date>().Add<&M::stars>().Add<&M::dragonPower>();
        fields.Add<&M::appVersion>().Add<&M::friendTag>().Add<&M::attempt>();
    }
};

/// The result of an upload or a download.
struct CloudAnswer {
    bool isDone = false;
    bool hasFailed = false;             // otherwise a save was refused, or the player must choose
    std::string message;                // for the player
    std::string version;                // of the save that is now in the cloud
    std::vector<ZoKeyValuePair> files;  // the downloaded files
    /// Set if an upload sent nothing, because the cloud has a different save than the one to replace, or if a
    /// download returned nothing, because the save is from a newer version.
    std::optional<ZoSaveMetaData> other;
};

/// A place outside this device that keeps one complete save per player.
struct ICloudDB : Object {
    virtual DateTime requestNetworkTime();
    /// Replaces that version with the current save. An empty version means that there is no save yet.
    virtual Task<CloudAnswer> SaveAll(std::string version) = 0;
    virtual Task<CloudAnswer> ReadSaveFile() = 0;

protected:
    /// The current save in the form for sending, or why it shouldn't be uploaded.
    struct Packed {
        std::string refusal;
        ZoSaveMetaData summary;
        SaveDataConvert::Blob blob;
    };
    static Task<Packed> PackPresentSave();
    /// The downloaded save, for the player.
    static CloudAnswer Received(const std::string& bytes, std::string version);
};
