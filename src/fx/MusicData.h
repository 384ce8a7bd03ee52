#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// A piece of music that the player can choose for the camp.
struct MusicData {
    std::string ID;       // the name of its clip
    bool Locked = false;  // until the player owns it
    int Tag = 0;          // the page of the chooser

    struct Statics {
        Map<std::string, MusicData> MusicDataMap;
    };
    static Statics& S() { return Static<Statics>(); }
    /// Reads the table "HomeMusic".
    static void LoadMusicData();

    static void Describe(Fields<MusicData>& fields) {
        fields.Add("ID", &MusicData::ID).Add("Locked", &MusicData::Locked).Add("Tag", &MusicData::Tag);
    }
};
