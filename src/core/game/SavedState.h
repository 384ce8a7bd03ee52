#pragma once
#include "core/game/LoadScript.h"
#include "save/engine/ZoSaveLoad.h"

/// Joins a part of the game with the record that it is saved in: `RegisterSavedState<&GetSaveData, &Init>`.
/// The first function makes the record, with each save of the essential files. The other takes what was
/// saved, none for a new player, in the data load and whenever another save comes.
template <auto make, auto take>
void RegisterSavedState(LoadScriptID place, const char* fileId) {
    static const char* file = fileId;
    ZoSaveLoad::RegisterEssential(fileId, [] { return records::Export(make()); });
    LoadScript::Restore(place, [] { ZoSaveLoad::Restore(file, take); });
}
