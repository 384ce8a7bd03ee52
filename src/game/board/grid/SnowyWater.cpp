#include "board/grid/SnowyWater.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "engine/drawing/SpriteRenderer.h"
#include "level/Level.h"

void SnowyWater::Describe(Fields<SnowyWater>& fields) {
    using T = SnowyWater;
    fields.Add("snow", &T::m_snow).Add("summer", &T::m_summer).Add("winter", &T::m_winter);
    fields.Add("sheets", &T::m_sheets).Add("color", &T::m_color).Add("levels", &T::m_levels);
}

void SnowyWater::Update() {
    if (!Board::Exists() || Board::Instance()->AllCells.IsEmpty()) return;
    SetEnabled(false);
    const Board& board = *Board::Instance();
    bool hasSnow = false;
    for (const Ref<Cell>& cell : board.AllCells) {
        Ptr<TiledTile> tile = board.m_mapData.Tile(MapTileLayerID::Ground, cell->m_xIndex, cell->m_yIndex);
        hasSnow |= tile && tile->PrefabName().starts_with(m_snow);
    }
    if (!hasSnow) {
        for (const auto& [start, color] : m_levels)
            if (board.m_ownerLevel->ID.starts_with(start)) Tint(color);
        return;
    }
    for (const Ref<Node>& node : m_summer) node->SetActive(false);
    for (const Ref<Node>& node : m_winter) node->SetActive(true);
    Tint(m_color);
}

void SnowyWater::Tint(Color color) {
    for (const Ref<Node>& sheet : m_sheets)
        for (const Ref<SpriteRenderer>& piece : sheet->GetComponentsInChildren<SpriteRenderer>(true))
            piece->SetColor(piece->GetColor() * color);
}
