#include "board/grid/WaterGarden.h"

#include <cmath>
#include <random>

#include "board/grid/Board.h"
#include "data/RowReader.h"
#include "engine/templates/Template.h"

namespace {
constexpr Vector2 k_distance{6.5f, 4.6f};  // from one group to the next
constexpr Vector2 k_reach{2.2f, 1};        // of a group, in each direction
constexpr float k_shore = 3;               // how far from land it may be
constexpr float k_tallest = 4;

/// Low things may be placed under fog: if land appears there later, it covers them.
enum class Land { Open, OrUnderFog };
bool HasLand(const Board& board, Rect box, Land kind) {
    constexpr float k_step = 0.6f;  // less than a cell
    for (float y = box.y; y <= box.y + box.height; y += k_step)
        for (float x = box.x; x <= box.x + box.width; x += k_step) {
            Vector2 cell = Board::MapWorldToGrid({x, y});
            int column = ToInt(std::floor(cell.x)), row = ToInt(std::floor(cell.y));
            if (kind == Land::Open ? board.InBounds(column, row, true)
                                   : bool(board.m_mapData.Tile(MapTileLayerID::Ground, column, row)))
                return true;
        }
    return false;
}
Rect Around(Vector2 place, Vector2 reach) {
    return {place.x - reach.x, place.y - reach.y, 2 * reach.x, 2 * reach.y};
}
}  // namespace

void WaterGarden::Describe(Fields<WaterGarden>& fields) {
    fields.Add("flat", &WaterGarden::m_flat).Add("tall", &WaterGarden::m_tall);
}

void WaterGarden::Update() {
    if (!Board::Exists() || Board::Instance()->AllCells.IsEmpty()) return;
    SetEnabled(false);
    const Board& board = *Board::Instance();
    const Bounds& land = board.WorldBounds();
    std::minstd_rand chance;  // its own generator: the game's is for what matters
    auto upTo = [&](float most) { return float(chance() % 1000) / 1000 * most; };
    size_t flat = 0, tall = 0;
    // Nearest last, so that it is drawn in front.
    for (float y = land.max.y + k_shore; y > land.min.y - k_shore - k_distance.y; y -= k_distance.y)
        for (float x = land.min.x - k_shore - k_distance.x; x < land.max.x + k_shore; x += k_distance.x) {
            Vector2 place{x + upTo(0.6f * k_distance.x), y + upTo(0.6f * k_distance.y)};
            if (HasLand(board, Around(place, k_reach), Land::Open) ||
                !HasLand(board, Around(place, k_reach + Vector2{k_shore, k_shore}), Land::Open))
                continue;
            bool isTall =
                tall <= flat &&
                !HasLand(board, {place.x - k_reach.x, place.y - k_reach.y, 2 * k_reach.x, k_tallest},
                         Land::OrUnderFog);
            const auto& groups = isTall ? m_tall : m_flat;
            if (groups.empty()) continue;
            size_t& count = isTall ? tall : flat;
            Ref<Node> group = groups[count++ % groups.size()]->CreateInactive(GetNode());
            if (!group) continue;
            group->SetLocalPosition(Vector3(place));
            group->SetActive(true);
        }
}
