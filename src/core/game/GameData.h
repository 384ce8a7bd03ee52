#pragma once
#include "engine/core/Task.h"

/// The designers' tables that the whole game rests on, read once before the first level opens.
struct GameData {
    static Task<> Load();
};
