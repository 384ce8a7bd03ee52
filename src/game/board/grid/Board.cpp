#include "board/grid/Board.h"

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Cell.h"
#include "board/quadtree/QuadTree2D.h"
#include "core/app/Faults.h"
#include "core/game/TableValues.h"
#include "fx/particles/ParticleManager.h"
#include "level/Level.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "ui/GUI_InWorld.h"

namespace {
constexpr float k_zForLevelParticles = -5;
constexpr const char* k_dyingParticles = "ParticleRoot_LevelIsDying";

struct InWorldUI {
    Ref<GUI_InWorld> found;
};
Ref<GUI_InWorld> FindInWorldUI(bool isNeeded = true) {
    Ref<GUI_InWorld>& ui = Static<InWorldUI>().found;
    if (!ui && Board::Exists()) ui = Board::Instance()->GetComponentInChildren<GUI_InWorld>(true);
    if (!ui && isNeeded)
        ReportFault(
            "Could not find a game object on the Board instance that has a UI Panel for drawing in-world "
            "UI.");
    return ui;
}
}  // namespace

std::vector<Vector3> Board::GetPositionLine(int startX, int startY, int rowLength, int count) {
    int width = rowLength == 0 ? count : std::max(rowLength, 1);
    std::vector<Vector3> places;
    for (int i = 0; i < count; ++i)
        places.push_back(MapGridToWorld(float(startX + i % width), float(startY - i / width)) +
                         Vector2{0.15f, 0});
    return places;
}

Board::Board() = default;
Board::~Board() = default;

void Board::Describe(Fields<Board>& fields) {
    fields.Add<&Board::UseQuadTree>();
}

void Board::OnDestroy() {
    Cell::S().workKeyCells.Clear();
}

// ---- The grid ----

bool Board::InBounds(int x, int y, bool checkHoles) const {
    return checkHoles ? bool(m_cells.Get(x, y)) : m_cells.Contains(x, y);
}
bool Board::InBounds_WorldSpace(Vector2 world, bool checkHoles) const {
    Vector2 grid = MapWorldToGrid(world);
    return grid.x >= 0 && grid.y >= 0 && InBounds(ToInt(grid.x), ToInt(grid.y), checkHoles);
}
bool Board::InWideBounds_WorldSpace(Vector2 world) const {
    return m_boundsWideForOffGridObjects.Contains(world);
}

Ref<Cell> Board::GetCell(int x, int y, bool reportOutOfBounds, bool reportHole) const {
    Ref<Cell> cell = m_cells.Get(x, y);
    if (!cell && (reportOutOfBounds || reportHole)) {
        std::string place = "[" + std::to_string(x) + ", " + std::to_string(y) + "]   :(";
        bool isHole = m_cells.Contains(x, y);
        if (!isHole && reportOutOfBounds) ReportFault("Trying to access Board Cell out of bounds: " + place);
        if (isHole && reportHole) ReportFault("Trying to access internal null Board Cell at: " + place);
    }
    return cell;
}
Ref<Cell> Board::GetCell(Vector2 world, bool reportOutOfBounds, bool reportHole) const {
    Vector2 grid = MapWorldToGrid(world);
    return GetCell(ToInt(std::floor(grid.x)), ToInt(std::floor(grid.y)), reportOutOfBounds, reportHole);
}

void Board::LockInBounds() {
    constexpr float halfDepth = 499999.5f;
    auto boundsWith = [&](float margin) {
        float width = float(Width()) + margin, height = float(Height()) + margin;
        return Bounds{{MapGridToWorld(-margin, height).x, MapGridToWorld(-margin, -margin).y, -halfDepth},
                      {MapGridToWorld(width, -margin).x, MapGridToWorld(width, height).y, halfDepth}};
    };
    m_bounds = boundsWith(0);
    m_boundsWideForOffGridObjects = boundsWith(3);
}

// ---- Cells ----

void Board::CreateCell(Ptr<TiledTile> ground, int x, int y) {
    if (!InBounds(x, y) || GetCell(x, y)) return;  // added land may overlap
    Ptr<Template> prefab = ground->_prefabRef.Prefab();
    Ref<Node> node = prefab ? prefab->Create(GetNode()) : nullptr;
    Ref<Cell> cell = node ? node->GetComponent<Cell>() : nullptr;
    if (!cell) return ReportFault("the tile's template is no cell: " + ground->PrefabName());
    cell->m_number = AllCells.Count();
    cell->Initialize(this, x, y);
    m_cells.Set(x, y, cell);
    if (m_quadTree2DCellWorld) m_quadTree2DCellWorld->Insert({cell->X(), cell->Y(), Point::UidOf(x, y)});
    for (CellList* list : {&EmptyCells, &EmptyLivingCells, &LivingCells, &AllCells}) list->Add(cell);
}

Ref<Component_FilledWithDeath> Board::AddDeathComponentToCell(Ref<Cell> cell) {
    if (cell->Dead()) return cell->m_deathComponent;
    auto death = cell->AddComponent<Component_FilledWithDeath>();
    cell->m_deathComponent = death;
    death->Event_OnRevived.Add({cell.Get(), &Cell::CellReturnedToLife});
    DeadCells.Add(cell);
    if (m_quadTree2DDeadWorld)
        m_quadTree2DDeadWorld->Insert({cell->X(), cell->Y(), Point::UidOf(cell->m_xIndex, cell->m_yIndex)});
    if (cell->IsOutterRingCell) OutterRingDeadCells.Add(cell);
    EmptyLivingCells.Remove(cell);
    LivingCells.Remove(cell);
    return death;
}

void Board::RemoveDeadCell(Ref<Cell> cell) {
    DeadCells.Remove(cell);
    if (m_quadTree2DDeadWorld)
        m_quadTree2DDeadWorld->Remove({cell->X(), cell->Y(), Point::UidOf(cell->m_xIndex, cell->m_yIndex)});
}

void Board::FinishHealing() {
    auto findHealed = [this]() -> Ref<Cell> {
        for (const Ref<Cell>& cell : DeadCells)
            if (cell->Dead() && !cell->DeathComponent()->DeadEnoughToSave()) return cell;
        return nullptr;
    };
    // One at a time: reviving a cell can wake a healer next to it, which then heals its own cell.
    while (Ref<Cell> cell = findHealed()) cell->DeathComponent()->RemoveAllDeathComponents();
}

void Board::SetCellDirectionalLinks(int x, int y) {
    Ref<Cell> cell = GetCell(x, y);
    if (!cell) return;
    cell->m_left = GetCell(x - 1, y);
    cell->m_right = GetCell(x + 1, y);
    cell->m_down = GetCell(x, y - 1);
    cell->m_up = GetCell(x, y + 1);
    cell->InitWallsAndTufts();
}

void Board::SetAllCellDirectionalLinks() {
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y) SetCellDirectionalLinks(x, y);
}

// ---- Effects and signs ----

void Board::PlayEffect(const std::string& prefabName, Vector2 place) const {
    Ptr<Template> prefab = PrefabDB::GetPrefab(prefabName);
    if (Ref<Node> effect = prefab ? prefab->Create(GetNode()) : nullptr) effect->SetPosition(place);
}

void Board::TryAddLevelDyingVFX() const {
    int living = LivingCells.Count();
    if (TableValues::Get().TilesLeftAtWhichToAddLevelDyingVFX >= living)
        ParticleManager::AddLoopedParticlesAt(k_dyingParticles, {Center(), k_zForLevelParticles},
                                              "levelDyingParticles" + std::to_string(living));
}
void Board::TryRemoveLevelDyingVFX() const {
    int living = LivingCells.Count();
    if (TableValues::Get().TilesLeftAtWhichToAddLevelDyingVFX >= living)
        ParticleManager::RemoveLoopedParticlesFrom(k_dyingParticles,
                                                   "levelDyingParticles" + std::to_string(living), false);
}

Ref<Node> Board::InWorldUIRoot(bool isNeeded) {
    Ref<GUI_InWorld> ui = FindInWorldUI(isNeeded);
    return ui ? ui->OverWorldUI : nullptr;
}
Ref<Node> Board::InWorldUIRootFlyingShadow() {
    Ref<GUI_InWorld> ui = FindInWorldUI();
    return ui ? ui->FlyingShadowUI : nullptr;
}
Ref<Node> Board::CreateInWorldUI(const std::string& prefabName, Vector2 place) {
    Ptr<Template> prefab = PrefabDB::GetPrefab(prefabName);
    Ref<Node> sign = prefab ? AddChild(InWorldUIRoot(), prefab) : nullptr;
    if (!sign) return nullptr;
    sign->SetLocalScale(Component_ProgressMeter::k_NGUItoWorldProgressMeterScale);
    sign->SetPosition(place);
    return sign;
}
