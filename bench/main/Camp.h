#pragma once
#include "core/game/Game.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"

/// The whole game, in a new player's camp. False if drawing isn't possible.
inline bool OpenCamp() {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    const std::string folder = "/tmp/hallowfen-bench";
    Files::Delete(folder);
    Places::SetData(folder);
    Places::SetPackage("build/package");
    if (!Screen::Open(1280, 720, true)) return false;
    Scenes::Load("Scene__GameLoader");
    while (Game::S().GameState != GameStateID::WorldMap) RunFrame();
    Game::LoadLevel("Level_Home");
    while (Game::S().GameState != GameStateID::InLevel) RunFrame();
    for (int i = 0; i < 300; ++i) RunFrame();
    return true;
}
