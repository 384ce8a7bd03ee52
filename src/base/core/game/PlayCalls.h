#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;
class Node;
struct PlaceMusic;
struct PlayState;

/// Calls from the floors below the game into it. The game answers in `src/game/core/game/PlayCalls.cpp`.
struct PlayCalls {
    PlayState& (*State)();  // reached by `PlayState::S()`

    Task<> (*SaveCurrentSceneAndPlayerData)(bool asyncSave);
    void (*SavePlayerData)();
    void (*ReloadFromSave)();
    int (*TotalStarsEarned)();
    void (*CloudSave)(const std::vector<std::string>& fileIds, Callback<void(bool)> callback);
    void (*SendSaveEvent)(const std::string& type);

    bool (*IsSettled)();      // a scene is open, and the player isn't leaving it
    bool (*IsBannerShown)();  // where toasts appear
    bool (*IsDragging)();     // the player is moving something on the board
    /// A popup opens: the game is paused, and a tap next to the view may close it.
    void (*PreparePopup)(const Ref<Node>& view, const ModalDialogDefinition& definition);
    PlaceMusic (*MusicHere)();

    static PlayCalls& Get();
};
