#include "bench/main/GameStart.h"

#include "account/LoginMgr.h"
#include "core/game/Game.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Scene.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"

void OpenLogin(std::string_view benchmark) {
    SetLogToConsole(false);
    ResetEngine();
    std::string folder = "/tmp/hallowfen-bench-" + std::string(benchmark);
    Files::Delete(folder);
    Places::SetData(folder);
    Places::SetPackage("build/package");
    background::SetInOrder(false);
    Scenes::Load("Scene__AppLoader");
    while (!FindComponent<LoginMgr>()) RunFrame();
}

void PlayToTheMap() {
    FindComponent<LoginMgr>()->ClickPlayGame();
    while (Game::S().GameState != GameStateID::WorldMap) RunFrame();
}

void PlayLevel(const char* id) {
    Game::LoadLevel(id);
    while (Game::S().GameState != GameStateID::InLevel) RunFrame();
}
