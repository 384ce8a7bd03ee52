#include "board/grid/Cell.h"

#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyObject.h"
#include "board/fog/FogAreaController.h"
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "foundation/GlobalHelpers.h"
#include "objects/behaviours/TrashCan.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelRecords.h"

namespace {
std::string Name(const Ref<DrawnObject>& object) {
    return object ? object->ToString() : "";
}
}  // namespace

void Cell::Describe(Fields<Cell>& fields) {
    fields.Add<&Cell::DeadGround>();
    fields.Add<&Cell::VerticalFaceLocator>()
        .Add<&Cell::VerticalFacePrefabOverride>()
        .Add<&Cell::TuftLocators>()
        .Add<&Cell::TuftPrefabs>()
        .Add<&Cell::IsSticky>();
}

void Cell::Initialize(Ref<Board> board, int x, int y) {
    m_board = board;
    m_xIndex = x;
    m_yIndex = y;
    Vector2 center = Board::MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f);
    GetNode()->SetParent(board->GetNode());
    GetNode()->SetPosition({center, center.y});
    SetEnabled(false);  // it has nothing to do each frame
}

void Cell::InitWallsAndTufts() {
    bool changedWalls = InitWalls(), changedTufts = InitTufts();
    if ((changedWalls || changedTufts) && Dead()) m_deathComponent->UpdateRendererSetAndAlignVisuals();
}

bool Cell::InitWalls() {
    if (!VerticalFaceLocator) return false;
    bool isHidden = m_left && m_down;
    if (isHidden == !m_wall) return false;
    if (isHidden) {
        Destroy(m_wall);
        m_wall = nullptr;
        return true;
    }
    Ptr<Template> prefab =
        VerticalFacePrefabOverride ? VerticalFacePrefabOverride : PrefabDB::GetPrefab("CellSide_BrownRock");
    if (prefab) m_wall = prefab->Create(GetNode());
    if (m_wall) m_wall->SetLocalPosition(*VerticalFaceLocator);
    return bool(m_wall);
}

bool Cell::InitTufts() {
    if (TuftLocators.IsEmpty() || TuftPrefabs.IsEmpty()) return false;
    if (TuftLocators.Count() != 4 || TuftPrefabs.Count() != 4) {
        ReportFault(" 地块的 边界的定位 或者 定位的预制体 数量设置错误. 请确认该地块预制体: " +
                    GetNode()->Name());
        return false;
    }
    bool changed = false;
    const Ref<Cell> neighbors[] = {m_up, m_right, m_down, m_left};
    for (int side = 0; side < 4; ++side) {
        Ref<Node>& tuft = m_tufts[side];
        if (neighbors[side] && tuft) {
            Destroy(tuft);
            tuft = nullptr;
            changed = true;
        } else if (!neighbors[side] && !tuft && TuftPrefabs[side] &&
                   (tuft = TuftPrefabs[side]->Create(GetNode()))) {
            // Things lower on the screen are in front.
            tuft->SetLocalPosition({TuftLocators[side], TuftLocators[side].y});
            changed = true;
        }
    }
    return changed;
}

Bounds Cell::DrawnBounds() const {
    if (auto renderer = GetComponentInChildren<Renderer>()) return renderer->WorldBounds();
    return {Center(), Center()};
}

bool Cell::ContainsPoint(Vector2 world) const {
    Vector2 grid = Board::MapWorldToGrid(world);
    return grid.x >= 0 && grid.y >= 0 && ToInt(grid.x) == m_xIndex && ToInt(grid.y) == m_yIndex;
}

int Cell::GetDistance(const Cell& target) const {
    return std::max(std::abs(target.m_xIndex - m_xIndex), std::abs(target.m_yIndex - m_yIndex));
}

std::string Cell::UniqueCellID() const {
    return "Cell[" + std::to_string(m_xIndex) + "," + std::to_string(m_yIndex) + "]";
}
std::string Cell::ToString() const {
    return "Cell: [" + std::to_string(m_xIndex) + ", " + std::to_string(m_yIndex) + "] (" +
           (m_occupant ? m_occupant->ToString() : "empty") + ")";
}

void Cell::ShowGround(const DeadLevel* death) {
    auto ground = DeadGround ? GetComponentInChildren<SpriteRenderer>() : nullptr;
    if (!ground) return;
    if (death) {
        if (!m_livingGround) m_livingGround = ground->GetSprite();
        ground->SetSprite(DeadGround);
        ground->SetSharedMaterial(death->GroundMaterial);
    } else if (m_livingGround) {
        ground->SetSprite(std::exchange(m_livingGround, nullptr));
    }
}

void Cell::HighlightRed() {
    if (!m_redHighlight) {
        if (auto prefab = PrefabDB::GetPrefab("Highlight_Red1x1")) m_redHighlight = prefab->Create(GetNode());
        if (!m_redHighlight) return;
        m_redHighlight->SetLocalPosition({});
    }
    m_redHighlight->SetActive(true);
}
void Cell::Unhighlight() {
    if (m_redHighlight) m_redHighlight->SetActive(false);
}

List<Ref<Cell>> Cell::Neighbors() const {
    List<Ref<Cell>> neighbors{m_left, m_right, m_up, m_down};
    neighbors.RemoveAll([](const Ref<Cell>& cell) { return !cell; });
    return neighbors;
}

// ---- Occupants ----

bool Cell::RefusesAsKeyhole(Ref<DrawnObject> object) const {
    return IsLockedKeyhole() && !CloudDungeon::FitsKeyhole(object, const_cast<Cell*>(this));
}

bool Cell::CanBeOccupiedBy(Ref<DrawnObject> object) const {
    return !Dead() && !RefusesAsKeyhole(object) && (!m_occupant || m_occupant == object);
}

bool Cell::CanBeOverlapOccupiedBy(Ref<DrawnObject> object) const {
    if (Dead() || RefusesAsKeyhole(object)) return false;
    if (m_occupant && m_occupant->Definition != object->Definition &&
        !m_occupant->IsValidInputCategoryMatch(object))
        return false;
    return !m_overlapOccupant || m_overlapOccupant == object;
}

bool Cell::CanBeCustomerOccupiedBy(Ref<DrawnObject> object) const {
    return !Dead() && Component_TrashCan::Accepts(m_occupant, object);
}

bool Cell::OccupantsCanBePushedOutAndOccupiedBy(Ref<DrawnObject> pusher) const {
    if (Dead() || RefusesAsKeyhole(pusher)) return false;
    return !m_occupant || m_occupant == pusher || m_occupant->IsInADraggableState();
}

bool Cell::SetOccupant(Ref<DrawnObject> object) {
    if (m_occupant) {
        ReportFault("Trying to set the occupant of a cell that's already full.\nExisting occupant: " +
                    Name(m_occupant) + "\nNew occupant: " + Name(object));
        return false;
    }
    m_occupant = object;
    if (IsLockedKeyhole() && !m_pendingPlacementParticles && CloudDungeon::FitsKeyhole(object, this)) {
        if (auto prefab = PrefabDB::GetPrefab("ParticleRoot_KeyholePendingMatch"))
            m_pendingPlacementParticles = prefab->Create();
        if (m_pendingPlacementParticles) m_pendingPlacementParticles->SetPosition(Center());
        if (KeyObjectSilhoutte) KeyObjectSilhoutte->ValidUnlockPending();
    }
    m_board->EmptyCells.Remove(this);
    m_board->EmptyLivingCells.Remove(this);
    object->TryAddDeathComponents();
    return true;
}

bool Cell::SetOverlapOccupant(Ref<DrawnObject> object) {
    if (m_overlapOccupant) {
        ReportFault(
            "Trying to set the Overlap Occupant of a cell that's already got one.\nExisting Overlap "
            "Occupant: " +
            Name(m_overlapOccupant) + "\nNew Overlap Occupant: " + Name(object));
        return false;
    }
    m_overlapOccupant = object;
    return true;
}

void Cell::ClearOverlapOccupant() {
    m_overlapOccupant = nullptr;
    RemovePendingKeyholeEffect();
}

void Cell::ListAsEmpty() {
    m_board->EmptyCells.Add(this);
    if (!Dead() && !IsLockedKeyhole()) m_board->EmptyLivingCells.Add(this);
}

void Cell::ReleaseOccupant() {
    if (!m_occupant) return;
    m_occupant->TryRemoveDeathComponents();
    m_occupant = nullptr;
    ListAsEmpty();
}

void Cell::RemovePendingKeyholeEffect() {
    Destroy(m_pendingPlacementParticles);
    m_pendingPlacementParticles = nullptr;
    if (KeyObjectSilhoutte) KeyObjectSilhoutte->ValidUnlockPending_Ended();
}

// ---- Keyholes, work land, fog ----

FogGroupID Cell::FogGroup() const {
    return m_board->m_fogMap.GetFogGroupId(m_xIndex, m_yIndex);
}
FogGroupID Cell::FogGroupInMapData() const {
    Ptr<TiledTile> tile = m_board->m_mapData.Tile(MapTileLayerID::Fog, m_xIndex, m_yIndex);
    return tile ? tile->FogGroup : FogGroupID::NONE;
}

void Cell::CheckUnlockWorkFog() {
    if (WorkKey == FogGroupID::NONE) return;
    m_board->m_fogMap.UnlockMap(WorkKey, "");
    auto area = m_board->m_fogMap.FogAreas[WorkKey];
    if (!area) return;  // cleared earlier
    FogAreaController::GetInstance().SetFogAreaVisible(true);
    area->Unfog();
    LogInfo("解锁工作地块:" + EnumText(WorkKey));
}

void Cell::CheckWorkArea() {
    for (const Ref<Cell>& cell : S().workKeyCells) {
        if (!cell->m_occupant) continue;
        Ref<Board> board = cell->m_board;
        Ptr<TiledTile> tile = board->m_mapData.Tile(MapTileLayerID::Entities, cell->m_xIndex, cell->m_yIndex);
        if (tile && tile->PrefabName() == cell->m_occupant->Definition->PrefabName)
            board->AddWorkFogArea(cell->WorkKey);
    }
}

SaveData_Cell Cell::GetSaveDataObject() const {
    SaveData_Cell record;
    record.m_xIndex = m_xIndex;
    record.m_yIndex = m_yIndex;
    if (Dead() && m_deathComponent->DeadEnoughToSave())
        record.m_deathSaveData = m_deathComponent->GetSaveDataObject();
    if ((record.m_isKeyhole = IsKeyhole)) {
        record.m_isUnlocked = IsUnlocked;
        record.m_keyedFogGroupIdName = EnumText(KeyedFogGroupId);
        if (KeyObjectDefinition) record.m_keyObjectPrefabName = KeyObjectDefinition->PrefabName;
    }
    if ((record.m_isWorkKey = WorkKey != FogGroupID::NONE))
        record.m_keyedFogGroupIdForWork = EnumText(WorkKey);
    return record;
}

void Cell::InitFromLoadedData(const SaveData_Cell& record) {
    if (record.m_deathSaveData)
        m_board->AddDeathComponentToCell(this)->InitFromSave(*record.m_deathSaveData, GetNode());
    if (record.m_isKeyhole) {
        IsKeyhole = true;
        IsUnlocked = record.m_isUnlocked;
        KeyedFogGroupId = GlobalHelpers::GetEnumValue<FogGroupID>(record.m_keyedFogGroupIdName);
        KeyObjectDefinition = MatchObjectDefinition::S().Definitions[record.m_keyObjectPrefabName];
    }
    if (record.m_isWorkKey) {
        WorkKey = GlobalHelpers::GetEnumValue<FogGroupID>(record.m_keyedFogGroupIdForWork);
        S().workKeyCells.Add(this);
    }
}
