#include "core/game/Game.h"

#include "data/FablecrestAppConfig.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Static.h"
#include "engine/input/Input.h"
#include "level/Level.h"

namespace {
const Level* Current() {
    return Game::S().CurrentLevel.Get();
}
}  // namespace

Game::Statics::Statics() = default;
Game::Statics::~Statics() = default;
Game::Statics& Game::S() {
    return Static<Statics>();
}

bool Game::InAHomeArea() {
    return Current() && Current()->Data.IsAHomeArea;
}
bool Game::InAwayLevel() {
    return Current() && !Current()->Data.IsAHomeArea;
}
bool Game::InHomeCampArea() {
    return Current() && Current()->IsHomeLevel();
}
bool Game::InAnEventArea() {
    return Current() && Current()->Data.EventType != 0;
}
bool Game::InAChallengeArea() {
    return Current() && Current()->Data.IsChallenge;
}
bool Game::CanMakePurchase() {
    return !FablecrestAppConfig::CHILD_MODE_ON() && !GameSettings::S().NoPurchaseModeOn;
}
bool Game::AndroidBackButtonOrESCPressed() {
    return Input::WentUp("Back") || ConsoleCommands::S().TEST_SimulateAndroidBackButtonPress;
}
