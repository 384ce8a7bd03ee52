#pragma once
#include "engine/core/Enum.h"

ENUM(GameStateID, GameLoad, LoadingLevel, LoadingWorldMap, LoadingFriendCamp, WorldMap, InLevel, InFriendCamp,
     Error)

/// How far the game has come: all that the floors below it know of play. The game keeps it in `Game::S()`.
struct PlayState {
    GameStateID GameState = GameStateID::GameLoad;
    bool InLoginMode = true;
    bool IsDataLoaded = false;

    static PlayState& S();
};
