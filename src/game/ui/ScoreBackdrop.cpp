#include "ui/ScoreBackdrop.h"

#include "core/game/Game.h"
#include "engine/ui/UiSprite.h"
#include "level/Level.h"

void ScoreBackdrop::Update() {
    auto sprite = GetComponent<UiSprite>();
    if (!sprite || !Game::InLevelOrHome() || !Game::S().CurrentLevel->LoadComplete) return;
    sprite->SetAlpha(Game::InAnEventArea_Type2_ScorePuzzle() ? eventLevelAlpha : normalAlpha);
    SetEnabled(false);
}
