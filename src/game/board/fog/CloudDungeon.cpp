#include "board/fog/CloudDungeon.h"

#include <fmt/format.h>

#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/objects/Globals.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

bool CloudDungeon::IsCloudDungeonFogId(FogGroupID group) {
    return EnumText(group).starts_with("Key_");
}
bool CloudDungeon::IsWorkFogID(FogGroupID group) {
    return EnumText(group).starts_with("WorkFog_");
}

bool CloudDungeon::FitsKeyhole(Ref<DrawnObject> possibleKey, Ref<Cell> keyhole) {
    return possibleKey->Definition && keyhole->KeyObjectDefinition &&
           possibleKey->Definition->PrefabName == keyhole->KeyObjectDefinition->PrefabName;
}

Ref<Cell> CloudDungeon::FindKeyholeCellForFogId(FogGroupID group) {
    for (const Ref<Cell>& cell : Board::Instance()->AllCells)
        if (cell->IsKeyhole && cell->KeyedFogGroupId == group) return cell;
    return nullptr;
}

void CloudDungeon::MakeCellKeyhole(const MetaCell& footprint, FogGroupID group,
                                   Ptr<MatchObjectDefinition> key) {
    Ref<Cell> cell = footprint.Anchor();
    cell->IsKeyhole = true;
    cell->KeyedFogGroupId = group;
    cell->KeyObjectDefinition = key;
    cell->KeyObjectSilhoutte = CreateSilhoutte(key->PrefabName, footprint);
    if (cell->Dead()) {
        if (cell->KeyObjectSilhoutte) cell->KeyObjectSilhoutte->MakeDead();
    } else if (cell->IsLockedKeyhole()) {
        Board::Instance()->EmptyLivingCells.Remove(cell);
    }
}

Ref<Component_KeyObject> CloudDungeon::CreateSilhoutte(const std::string& prefabName,
                                                       const MetaCell& footprint) {
    Ref<DrawnObject> shape = DrawnObject::Create(prefabName, CreateReason::Silhoutte);
    if (!shape) return nullptr;
    shape->SetRootPosition(footprint.Center);
    shape->InitAsKeyhole();
    auto silhouette = shape->AddComponent<Component_KeyObject>();
    silhouette->drawnObject = shape;
    // The dark shape alone would look like dirt on the ground.
    if (Ref<Node> place = Globals::CreateFromPrefab(
            fmt::format("Highlight_Blue{}x{}", footprint.m_widthInCells, footprint.m_heightInCells))) {
        place->SetParent(shape->m_root, false);
        place->SetLocalPosition({});
    }
    return silhouette;
}

void CloudDungeon::UnlockCloudDungeon(FogGroupID group, bool createParticle) {
    if (!IsCloudDungeonFogId(group)) return;
    Ref<Component_FogArea> area = Board::Instance()->m_fogMap.FogAreas[group];
    if (!area) return;
    area->Unfog();
    Globals::CreateFromPrefabAt("ParticleRoot_ChestUnlock", area->GetNode()->Position());
    Ref<Cell> keyhole = FindKeyholeCellForFogId(group);
    if (!keyhole) return;
    if (createParticle && keyhole->m_occupant)
        Globals::CreateFromPrefabAt("ParticleRoot_KeyholeUnlock_CloudDungeon",
                                    keyhole->m_occupant->DrawnObjectPosition());
    keyhole->IsUnlocked = true;
    if (keyhole->KeyObjectSilhoutte)
        keyhole->KeyObjectSilhoutte->drawnObject->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
    keyhole->KeyObjectSilhoutte = nullptr;
    keyhole->RemovePendingKeyholeEffect();
}

bool CloudDungeon::IsThereAnyCellWithFogAndDead() {
    Ref<Board> board = Board::Instance();
    for (int x = 0; x < board->Width(); ++x)
        for (int y = 0; y < board->Height(); ++y) {
            Ptr<TiledTile> death = board->m_mapData.Tile(MapTileLayerID::Death, x, y);
            if (death && death->DeadLevelValue != 0 && !board->m_fogMap.IsClearAt(x, y)) return true;
        }
    return false;
}
