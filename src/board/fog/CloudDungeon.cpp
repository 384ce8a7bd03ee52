#include "board/fog/CloudDungeon.h"

#include "board/fog/FogGroupID.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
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

void CloudDungeon::UnlockCloudDungeon(FogGroupID group) {
    Ref<Board> board = Board::Instance();
    const List<IntCoordinate2D>* places = board->m_mapData.PlacesOfFog(group);
    if (!places) return;
    for (IntCoordinate2D place : places->Items()) {
        if (board->m_fogMap.IsClearAt(place.X, place.Y)) continue;
        board->m_fogMap.Set(place.X, place.Y, FogGroupID::NONE);
        board->LoadCellDuringGameplay_Unfogged(place.X, place.Y);
    }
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
