#pragma once
#include "account/AuthMgr.h"
#include "assets/IResolutionService.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Scene.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "login/LoginMgr.h"
#include "tests/RunUntil.h"

/// Starts the real game as a player does, with the data on disk. Returns whether that leads to the map, or to
/// where the player left.
inline bool PressPlay() {
    Places::SetPackage("build/package");
    GameDebugHelper::S().skipInitialEvent = true;
    Scenes::Load("Scene__Login");
    if (!RunUntil([] { return ZoServices::IsReady() && AuthMgr::Instance().IsLogin(); })) return false;
    // Nobody sees the pictures, and smaller ones load faster.
    ServiceLocator::Instance().GetService<IResolutionService>().SetCurrentLoadedResolution(
        ResolutionEnum::Low);
    FindNode("HUD")->GetComponentInChildren<LoginMgr>(true)->ClickPlayGame();
    if (!RunUntil([] { return Game::S().GameState >= GameStateID::WorldMap; })) return false;
    GameSettings::S().TutorialOn = false;  // a tip would block the board
    return true;
}
