#pragma once
#include <vector>

#include "engine/core/Map.h"
#include "engine/drawing/Renderer.h"

class Camera;
class Painter;

/// All renderers that are on, and the order in which cameras show them. Those that stand still are gathered
/// in blocks, as a camera sees few of a board's thousands of cells.
class Stage {
public:
    static constexpr int k_lastQueue = 0xffffff;  // higher ones count as this
    static Stage& Get();
    /// Tells older from newer among all that is drawn.
    static uint32_t NextAge();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    /// A still renderer may have another box.
    void Stir(Renderer& renderer);
    void StirAll();
    void GroupsChanged(int added);

    /// Everything that the camera sees, from back to front.
    void Draw(Painter& painter, const Camera& camera);

private:
    /// Compared part by part; the lower one is drawn first.
    struct Key {
        uint64_t order, depth;
        friend auto operator<=>(const Key&, const Key&) = default;
    };
    struct Item {
        Key key;  // its own, or that of the outermost group that it belongs to
        Renderer* renderer;
        uint32_t path = 0, length = 0;  // in m_paths: the keys within that group, its own last
    };
    /// The still renderers whose middles lie in one square of the world, on one layer of nodes.
    struct Block {
        int layer;
        Bounds box;  // around all that it ever had
        std::vector<Renderer*> renderers;
    };
    static void Put(Renderer& renderer, std::vector<Renderer*>& list);
    static void Take(Renderer& renderer);
    bool Settle(Renderer& renderer, const Bounds& box);
    static Key KeyOf(const Node& node, int queue, int layer, int order, uint32_t age);
    static SortingGroup* GroupAt(Ref<Node> node);  // or above it
    SortingGroup* GroupOf(Renderer& renderer);
    void AddItem(Renderer& renderer);
    bool IsBehind(const Item& a, const Item& b) const;
    void SortItems();

    std::vector<Renderer*> m_moving;
    Map<uint64_t, Block> m_blocks;
    std::vector<Item> m_items, m_fitting, m_others;
    std::vector<uint32_t> m_byRank;
    std::vector<Key> m_paths;
    int m_groupCount = 0;
    uint32_t m_groupVersion = 1;
};
