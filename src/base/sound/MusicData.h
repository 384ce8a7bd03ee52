#pragma once
#include <string>

#include "data/RowReader.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// A piece of music that players can choose for the camp: a row of the table "HomeMusic".
struct MusicData {
    SoundName ID;
    bool Locked = false;  // until the player owns it
    int Tag = 0;          // the page of the chooser

    struct Statics {
        Statics();
        Map<std::string, MusicData> MusicDataMap;
    };
    static Statics& S() { return Static<Statics>(); }
    /// Reads the table, which otherwise happens when it is first needed.
    static void LoadMusicData() { S(); }

    static void Describe(Fields<MusicData>& fields) {
        fields.Add<&MusicData::ID>().Add<&MusicData::Locked>().Add<&MusicData::Tag>();
    }
};
