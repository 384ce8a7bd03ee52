#include "board/Register.h"

#include "board/camera/CameraManager.h"
#include "board/camera/ParallaxLayer.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_KeyObject.h"
#include "board/fog/Component_LifeParticle.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "engine/core/Errors.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"

void RegisterBoard() {
    RegisterComponent<Board>();
    RegisterComponent<Cell>();
    RegisterComponent<CameraManager>();
    RegisterComponent<ParallaxLayer>();
    RegisterComponent<Component_FilledWithDeath>();
    RegisterComponent<Component_KeyObject>();
    RegisterComponent<Component_LifeParticle>();

    // level LEVEL_ID: opens it as if the player had chosen it.
    Console::AddCommand("level",
                        [](const std::vector<std::string>& words) { Game::Request_LoadLevel(words.at(0)); });
    // land COLUMN ROW DEAD_LEVEL: kills a cell, or heals it at level 0.
    Console::AddCommand("land", [](const std::vector<std::string>& words) {
        auto number = [&](size_t at) { return TryParse<int>(words.at(at)).value_or(-1); };
        Ref<Cell> cell = Board::Instance()->GetCell(number(0), number(1));
        if (!cell || number(2) < 0) throw RangeError("expected a cell and a dead level");
        if (number(2) == 0)
            cell->TryInfiniteHeal();
        else if (!cell->Dead())
            cell->MakeDead(number(2));
    });
    Console::AddValue("dead cells", [] { return std::to_string(Board::Instance()->DeadCells.Count()); });
    Console::AddValue("level", [] {
        return Game::S().GameState == GameStateID::InLevel ? Game::S().m_nextLevelID : std::string("none");
    });
}
