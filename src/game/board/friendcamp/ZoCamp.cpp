#include "board/friendcamp/ZoCamp.h"

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_KeyObject.h"
#include "board/fog/FogMap.h"
#include "board/friendcamp/DragonCatalog.h"
#include "board/friendcamp/ZoFriendCamp.h"
#include "board/friendcamp/ZoWanderer.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Being.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "foundation/RandomExtensions.h"
#include "level/ConfigMgr.h"
#include "level/LevelData.h"
#include "sound/MusicManager.h"

namespace {
constexpr int k_mostDragons = 24;
constexpr RangeF k_rest{1, 8};  // seconds between two strolls

Vector2 CenterOf(int x, int y) {
    return Board::MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f);
}
}  // namespace

void ZoCamp::Describe(Fields<ZoCamp>& fields) {
    fields.Add<&ZoCamp::dragonPowerLabel>().Add<&ZoCamp::scoreLabel>();
    fields.Handler<&ZoCamp::QuitCamp>();
}

void ZoCamp::Show(std::shared_ptr<const ZoFriendCamp> camp) {
    friendCampData = std::move(camp);
    CreateGround();
    CreateThings();
    for (const Ref<Cell>& cell : m_visible) AddDeath(cell);
    CreateFog();
    CreateDragons();
    SetCamera();
    SetText(dragonPowerLabel, Globals::FormatWithCommas(friendCampData->DragonPower()));
    SetText(scoreLabel, Globals::FormatWithCommas(friendCampData->level.m_totalPoints));
    if (MusicManager::Exists()) MusicManager::Instance()->StartTrack();
}

void ZoCamp::Update() {
    if (Game::AndroidBackButtonOrESCPressed()) QuitCamp();
}
void ZoCamp::QuitCamp() {
    Game::Request_LoadHome(true);
}

// ---- The land ----

void ZoCamp::CreateGround() {
    const MapData& map = friendCampData->map;
    ground = Grid<Ref<Cell>>(map.Width(), map.Height());
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y)
            if (Ptr<TiledTile> tile = map.Tile(MapTileLayerID::Ground, x, y);
                tile && friendCampData->FogAt(x, y) == FogGroupID::NONE)
                if (Ref<Cell> cell = CreateCell(tile, x, y)) m_visible.Add(cell);
    for (const Ref<Cell>& cell : m_visible) {
        int x = cell->m_xIndex, y = cell->m_yIndex;
        cell->m_right = ground.Get(x + 1, y);
        cell->m_left = ground.Get(x - 1, y);
        cell->m_down = ground.Get(x, y - 1);
        cell->m_up = ground.Get(x, y + 1);
        cell->InitWallsAndTufts();
    }
}

Ref<Cell> ZoCamp::CreateCell(Ptr<TiledTile> tile, int x, int y) {
    Ptr<Template> prefab = tile->_prefabRef.Prefab();
    Ref<Node> node = prefab ? prefab->Create(GetNode()) : nullptr;
    Ref<Cell> cell = node ? node->GetComponent<Cell>() : nullptr;
    if (!cell) return nullptr;
    cell->m_xIndex = x;
    cell->m_yIndex = y;
    cell->SetEnabled(false);
    node->SetPosition({CenterOf(x, y), CenterOf(x, y).y});
    ground.Set(x, y, cell);
    return cell;
}

/// Each one is a child of its cell, so that it looks dead with it.
void ZoCamp::CreateThings() {
    for (const SaveData_DrawnObject& record : friendCampData->level.m_drawnObjectsData) {
        Vector2 grid = Board::MapWorldToGrid(record.m_position);
        Ref<Cell> cell = ground.Get(ToInt(grid.x), ToInt(grid.y));
        if (!cell || !record.m_exists_position || record.m_monsterData) continue;
        Ref<DrawnObject> thing = DrawnObject::CreateIcon_ForInWorld(record.m_prefabName);
        if (!thing) continue;
        thing->m_root->SetParent(cell->GetNode());
        thing->SetRootPosition(record.m_position);
        thing->UpdateZ(true);
        if (friendCampData->IsShapeOfKey(record)) Component_KeyObject::ShowAsShape(thing->GetNode());
    }
}

/// Land added to the map after the save was made is as dead as the map says.
void ZoCamp::AddDeath(Ref<Cell> cell) {
    int x = cell->m_xIndex, y = cell->m_yIndex;
    const SaveData_Cell* saved = friendCampData->SavedCell(x, y);
    Ptr<TiledTile> tile = friendCampData->map.Tile(MapTileLayerID::Death, x, y);
    if (saved && saved->m_deathSaveData)
        cell->AddComponent<Component_FilledWithDeath>()->InitFromSave(*saved->m_deathSaveData,
                                                                      cell->GetNode());
    else if (!saved && tile && tile->DeadLevelValue > 0)
        cell->AddComponent<Component_FilledWithDeath>()->InitDeadLevel(tile->DeadLevelValue, cell->GetNode(),
                                                                       false);
}

void ZoCamp::CreateFog() {
    const LevelData* camp = ConfigMgr::Instance()->GetLevels().Get(Globals::k_homeLevelID);
    const MapData& map = friendCampData->map;
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y) {
            FogGroupID group = friendCampData->FogAt(x, y);
            if (group == FogGroupID::NONE) continue;
            Ref<DrawnObject> cloud =
                DrawnObject::CreateIcon_ForInWorld(FogMap::GetFogPrefabName(group, *camp));
            if (!cloud) continue;
            cloud->m_root->SetParent(GetNode());
            cloud->SetRootPosition(CenterOf(x, y));
            cloud->UpdateZ(true);
        }
}

// ---- The dragons ----

void ZoCamp::CreateDragons() {
    if (m_visible.IsEmpty()) return;
    for (const SaveData_DrawnObject* record :
         DragonCatalog::CreateCatalog(friendCampData->monsters).Choose(k_mostDragons)) {
        Ref<DrawnObject> dragon = DrawnObject::Create(record->m_prefabName, CreateReason::IconForWorld);
        Ref<Being> being = dragon ? dragon->AsBeing() : nullptr;
        if (!being) continue;
        dragon->InitAsDrawOnly();
        Vector2 place = GetDragonDestination();
        dragon->m_root->SetParent(GetNode());
        dragon->m_root->SetPosition({place, place.y});
        dragon->m_root->AddComponent<ZoWanderer>()->StartWandering(
            being->BeingDef()->WalkSpeed * Being::k_WanderSpeedFactor, k_rest,
            {this, &ZoCamp::GetDragonDestination});
    }
}

Vector2 ZoCamp::GetDragonDestination() {
    return RandomExtensions::Random(m_visible)->Center();
}

void ZoCamp::SetCamera() {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!camera || m_visible.IsEmpty()) return;
    Bounds land{m_visible.First()->Center(), m_visible.First()->Center()};
    for (const Ref<Cell>& cell : m_visible) land.Include(Vector3(cell->Center()));
    camera->bounds = land;
    camera->CenterAt(land.Center().x, land.Center().y);
}
