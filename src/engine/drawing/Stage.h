#pragma once
#include <functional>
#include <vector>

#include "engine/drawing/Renderer.h"

class Camera;
class Painter;

/// All renderers that are on, and the order in which cameras show them. Their boxes lie side by side, as a
/// camera sees few of a board's thousands of cells.
class Stage {
public:
    static constexpr int k_lastQueue = 0xffffff;  // higher ones count as this
    static Stage& Get();
    /// Tells older from newer among all that is drawn.
    static uint32_t NextAge();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    /// The renderer's box may have changed, or that of any.
    void Forget(const Renderer& renderer);
    void ForgetAll();
    void GroupsChanged(int added);

    /// Everything that the camera sees, from back to front; or of that only what is asked for.
    using Choice = std::function<bool(const Node&)>;
    void Draw(Painter& painter, const Camera& camera, const Choice& isWanted = {});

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
    struct Entry {  // small, as each picture goes through all
        Renderer* renderer;
        uint8_t layer;         // of nodes
        bool isStill = false;  // else it is asked for its box in each picture
        uint32_t version = 0;  // of its node's transform when it was last asked
        Vector2 min{}, max{};
    };
    void Measure(Entry& entry);
    void CheckNext();
    static Key KeyOf(const Node& node, int queue, int layer, int order, uint32_t age);
    static SortingGroup* GroupAt(Ref<Node> node);  // or above it
    SortingGroup* GroupOf(Renderer& renderer);
    void AddItem(Renderer& renderer);
    void SortItems();

    std::vector<Entry> m_entries, m_seen;
    size_t m_checked = 0;  // of the entries
    std::vector<Item> m_items;
    std::vector<int> m_places;  // those of the items among the entries
    std::vector<Key> m_paths;
    int m_groupCount = 0;
    uint32_t m_groupVersion = 1;
};
