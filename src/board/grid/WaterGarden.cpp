#include "board/grid/WaterGarden.h"

#include <cmath>
#include <random>

#include "board/grid/Board.h"
#include "data/RowReader.h"
#include "engine/templates/Template.h"

namespace {
constexpr Vector2 k_distance{2.7f, 2.1f};  // from one place to the next
constexpr float k_breadth = 6;             // of the garden, from the land on
constexpr float k_tallest = 4;

/// Low things may lie where fog hides them: land that it gives way to covers them.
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
    std::minstd_rand chance;  // of its own: the game's is for what matters
    auto upTo = [&](float most) { return float(chance() % 1000) / 1000 * most; };
    size_t flat = 0, tall = 0;
    // The nearest last, before the others.
    for (float y = land.max.y + k_breadth; y > land.min.y - k_breadth; y -= k_distance.y)
        for (float x = land.min.x - k_breadth; x < land.max.x + k_breadth; x += k_distance.x) {
            Vector2 place{x + upTo(0.7f * k_distance.x), y + upTo(0.7f * k_distance.y)};
            if (HasLand(board, Around(place, {1.2f, 0.7f}), Land::Open) ||
                !HasLand(board, Around(place, {k_breadth, k_breadth}), Land::OrUnderFog))
                continue;
            bool isTall =
                tall * 2 <= flat &&
                !HasLand(board, {place.x - 1.2f, place.y - 0.7f, 2.4f, k_tallest}, Land::OrUnderFog);
            const auto& plants = isTall ? m_tall : m_flat;
            if (plants.empty()) continue;
            size_t& count = isTall ? tall : flat;
            Ref<Node> plant = plants[count++ % plants.size()]->CreateInactive(GetNode());
            if (!plant) continue;
            plant->SetLocalPosition(Vector3(place));
            plant->SetActive(true);
        }
}
