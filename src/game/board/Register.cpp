#include "board/Register.h"

#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "board/camera/ParallaxLayer.h"
#include "board/fog/Component_DisableOnDeath.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyIndicator.h"
#include "board/fog/Component_KeyObject.h"
#include "board/fog/Component_LifeParticle.h"
#include "board/fog/Component_NeighborHealer.h"
#include "board/fog/Modal_MysticCloudLock.h"
#include "board/fog/PlusDragonPowerInfo.h"
#include "board/friendcamp/ZoCamp.h"
#include "board/friendcamp/ZoFriendCamp.h"
#include "board/friendcamp/ZoWanderer.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/SnowyWater.h"
#include "board/grid/TilesetManager.h"
#include "board/grid/WaterGarden.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/objects/Globals.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Errors.h"
#include "engine/drawing/Camera.h"
#include "engine/script/Console.h"
#include "engine/script/ScriptLine.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Numbers.h"
#include "level/Level.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "ui/InLevel_UIEventHandler.h"

namespace {
/// Tells the object's component about a tap, if it has one.
template <class T>
bool Call(const Ref<DrawnObject>& object, void (T::*tapped)()) {
    auto component = object->GetComponent<T>();
    if (component) (*component.*tapped)();
    return bool(component);
}
bool TellHealer(const Ref<DrawnObject>& object, void (Component_NeighborHealer::*what)()) {
    if (object->IsDying()) return false;
    bool isHealer = Call(object, what);
    if (!isHealer)
        ReportFault("Neighbor Healer had a meta didn't have a Component_NeighborHealer. " +
                    object->ToString());
    return isHealer;
}

/// The screen position of a cell's middle, even under fog.
Vector2 PlaceOfCell(const std::vector<std::string>& words) {
    int x = TryParse<int>(words[0]).value_or(-1), y = TryParse<int>(words[1]).value_or(-1);
    if (!Board::Exists() || !Board::Instance()->InBounds(x, y)) throw RangeError("there is no such cell");
    return Camera::Main()->WorldToScreen(Board::MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f));
}
}  // namespace

void RegisterBoard() {
    AddBoardOptions();
    TilesetManager::Register();
    RegisterComponent<Board>();
    RegisterComponent<Cell>();
    RegisterComponent<CameraManager>();
    RegisterComponent<ParallaxLayer>();
    RegisterComponent<WaterGarden>();
    RegisterComponent<SnowyWater>();
    RegisterComponent<Component_FilledWithDeath>();
    RegisterComponent<Component_KeyObject>();
    RegisterComponent<Component_LifeParticle>();

    RegisterComponent<Component_KeyIndicator>();
    RegisterComponent<Component_FogArea>();

    RegisterComponent<Component_NeighborHealer>();
    RegisterComponent<PlusDragonPowerInfo>();
    RegisterComponent<Modal_MysticCloudLock>();
    RegisterComponent<Component_DisableOnDeath>();
    RegisterComponent<ZoCamp>();
    RegisterComponent<ZoWanderer>();
    LoadScript::Read(LoadScriptID::PrimeTilesets, [] { TilesetManager::Instance().GetTileset("Land"); });

    CustomCalls::Register(
        "CustomCall_NeighborHealerActivate",
        [](Ref<DrawnObject> object, CallDetails) {
            return TellHealer(object, &Component_NeighborHealer::Tapped);
        },
        [](const Ref<DrawnObject>& object) {
            bool hasWork = !object->Footprint() || object->Footprint().Anchor()->HasAnyDeadNeighbors();
            return hasWork ? nullptr : "Script/Info_NoDeadLandBeside";
        });
    CustomCalls::Register("NeighborHealerActivate", [](Ref<DrawnObject> object, CallDetails) {
        return TellHealer(object, &Component_NeighborHealer::NeighborWasHealed);
    });
    CustomCalls::Register("CustomCall_FogAreaTapped", [](Ref<DrawnObject> object, CallDetails) {
        return Call(object, &Component_FogArea::Tapped);
    });
    CustomCalls::Register("CustomCall_FogAreaTapped_CloudDungeon", [](Ref<DrawnObject>, CallDetails) {
        InLevel_UIEventHandler::ShowCloudDungeonLockPanel();
        return true;
    });
    CustomCalls::Register("CustomCall_KeyTapped_CloudDungeon", [](Ref<DrawnObject> object, CallDetails) {
        return Call(object, &Component_KeyIndicator::ShowInfoPopup);
    });

    // cell COLUMN ROW
    ScriptLine::AddPlace("cell", 2, PlaceOfCell);

    // level LEVEL_ID: opens it as if the player had chosen it. Without a login, no saves are touched. The
    // level of a live event only opens again at the next start, and only receives what the player got for it
    // elsewhere, if it was entered through the event's dialog, as in tests/play/moon.txt.
    Console::AddCommand("level", [](const std::vector<std::string>& words) {
        if (Game::IsLoaded()) return Game::LoadLevel(words.at(0));
        Game::S().m_nextLevelID = words.at(0);
        Scenes::Load("Scene__GameLoader");
    });
    // visit: shows the player's camp as another player would see it.
    Console::AddCommand("visit", [](const std::vector<std::string>&) {
        Game::SaveCurrentSceneAndPlayerData(false).Forget();
        auto camp = Level::LoadSaveFileWithID(Globals::k_homeLevelID);
        if (!camp) throw InvalidOperation("the camp was never saved");
        Game::Request_LoadFriendCamp(
            std::make_shared<const ZoFriendCamp>(*camp, OwnedMonsterManager::GetSaveData()));
    });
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
    // keyholes: opens them all.
    Console::AddCommand(
        "keyholes", [](const std::vector<std::string>&) { Board::Instance()->UnlockAllKeyHole().Forget(); });
    // look COLUMN ROW ZOOM: the camera goes to a place on the map, land or not. Zoom is half the view's
    // height.
    Console::AddCommand("look", [](const std::vector<std::string>& words) {
        auto number = [&](size_t at) { return TryParse<float>(words.at(at)).value(); };
        Vector2 place = Board::MapGridToWorld(number(0) + 0.5f, number(1) + 0.5f);
        CameraManager::Instance()->SetZoom(number(2));
        CameraManager::Instance()->CenterAt(place.x, place.y);
    });
    // Its position and zoom.
    Console::AddValue("camera", [] {
        Ref<CameraManager> camera = CameraManager::Instance();
        if (!camera) return std::string("none");
        return fmt::format("{:.1f} {:.1f} {:.1f}", camera->Position().x, camera->Position().y,
                           camera->Zoom());
    });
    Console::AddValue("dead cells", [] { return std::to_string(Board::Instance()->DeadCells.Count()); });
    Console::AddValue("level", [] {
        return Game::S().GameState == GameStateID::InLevel ? Game::S().m_nextLevelID : std::string("none");
    });
}
