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

/// Begins the real game as a player does, with what is on disk. Answers whether it brings him to the map, or
/// to where he left.
inline bool PressPlay() {
    Places::SetPackage("build/package");
    GameDebugHelper::S().skipInitialEvent = true;
    Scenes::Load("Scene__Login");
    if (!RunUntil([] { return ZoServices::IsReady() && AuthMgr::Instance().IsLogin(); })) return false;
    // Nobody looks at the pictures, and smaller ones are read sooner.
    ServiceLocator::Instance().GetService<IResolutionService>().SetCurrentLoadedResolution(
        ResolutionEnum::Low);
    FindNode("HUD")->GetComponentInChildren<LoginMgr>(true)->ClickPlayGame();
    if (!RunUntil([] { return Game::S().GameState >= GameStateID::WorldMap; })) return false;
    GameSettings::S().TutorialOn = false;  // a tip would hold up the board
    return true;
}
