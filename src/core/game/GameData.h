#pragma once
#include "engine/core/Task.h"

/// The designers' tables that the whole game rests on, read once before the first level opens.
struct GameData {
    static Task<> Load();
    /// The tables of levels and maps are read piece by piece, from copies in the player's data.
    static Task<> CopyFiles();
};
