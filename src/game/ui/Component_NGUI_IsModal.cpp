#include "ui/Component_NGUI_IsModal.h"

#include "core/game/Game.h"
#include "level/Level.h"

void Component_NGUI_IsModal::OnEnable() {
    if (Game::InWorld())
        ++Game::S().NumModalsShowingOnWorldMap;
    else if (Game::IsLoaded() && Game::S().CurrentLevel)
        Game::S().CurrentLevel->ActivePausers.Add(this);
}

void Component_NGUI_IsModal::OnDisable() {
    if (Game::InWorld())
        --Game::S().NumModalsShowingOnWorldMap;
    else if (Game::IsLoaded() && Game::S().CurrentLevel)
        Game::S().CurrentLevel->ActivePausers.Remove(this);
}

bool Component_NGUI_IsModal::AreAnyPopupsShowing() {
    if (Game::InWorld()) return Game::S().NumModalsShowingOnWorldMap > 0;
    return Game::S().CurrentLevel && !Game::S().CurrentLevel->ActivePausers.IsEmpty();
}

bool Component_NGUI_IsModal::IsPlayerBusy() {
    return AreAnyPopupsShowing() || Game::S().NumAndroidBackButtonHandlersShowing > 0;
}
