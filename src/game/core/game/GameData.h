#pragma once
#include "engine/core/Task.h"

/// The data load: the tables that the whole game rests on, and the player's saves.
struct GameData {
    /// Runs once per process. If play can't begin, the player has been told.
    static Task<> Load();
    /// The tables of levels and maps are read piece by piece, from copies in the player's data folder.
    static Task<> CopyFiles();

    // Places of the data load
    /// Reads the saves into memory. A damaged store is rebuilt from the local backup; one that can't
    /// be read ends the load.
    static Task<> LoadSaves();
    static Task<> SaveEssentials();
};
