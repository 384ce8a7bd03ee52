#include "board/Register.h"

#include "board/camera/CameraManager.h"
#include "board/camera/ParallaxLayer.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "engine/core/Errors.h"
#include "engine/script/Console.h"

void RegisterBoard() {
    RegisterComponent<Board>();
    RegisterComponent<Cell>();
    RegisterComponent<CameraManager>();
    RegisterComponent<ParallaxLayer>();
    RegisterComponent<Component_FilledWithDeath>();
    RegisterComponent<Component_KeyObject>();

    // level LEVEL_ID: opens it as if the player had chosen it.
    Console::AddCommand("level",
                        [](const std::vector<std::string>& words) { Game::Request_LoadLevel(words.at(0)); });
    Console::AddValue("level", [] {
        return Game::S().GameState == GameStateID::InLevel ? Game::S().m_nextLevelID : std::string("none");
    });
}
