#pragma once
#include <functional>
#include <vector>

#include "engine/drawing/Renderer.h"

class Camera;
class Painter;

/// All active renderers, and the order in which cameras draw them. Their boxes are stored together, because a
/// camera sees few of a board's thousands of cells.
class Stage {
public:
    static constexpr int k_lastQueue = 0xffffff;  // higher ones count as this
    static Stage& Get();
    /// Distinguishes older from newer renderers.
    static uint32_t NextAge();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    /// Call it when this renderer's box may have changed, or for all of them.
    void Forget(const Renderer& renderer);
    void ForgetAll();
    void GroupsChanged(int added);

    /// Everything that the camera sees, from back to front, or only the chosen part.
    using Choice = std::function<bool(const Node&)>;
    void Draw(Painter& painter, const Camera& camera, const Choice& isWanted = {});

private:
    /// Compared part by part; lower ones are drawn first.
    struct Key {
        uint64_t order, depth;
        friend auto operator<=>(const Key&, const Key&) = default;
    };
    struct Item {
        Key key;  // its own, or that of the outermost group around it
        Renderer* renderer;
        uint32_t path = 0, length = 0;  // in m_paths: the keys within that group, with its own last
    };
    struct Entry {  // kept small, as each picture goes through all of them
        Renderer* renderer;
        uint8_t layer;         // the node's layer
        bool isStill = false;  // otherwise it is asked for its box in each picture
        uint32_t version = 0;  // of its node's transform at the last check
        Vector2 min{}, max{};
    };
    void Measure(Entry& entry);
    void CheckNext();
    static Key KeyOf(const Node& node, int queue, int layer, int order, uint32_t age);
    static SortingGroup* GroupAt(Ref<Node> node);  // on the node or above it
    SortingGroup* GroupOf(Renderer& renderer);
    void AddItem(Renderer& renderer);
    void SortItems();

    std::vector<Entry> m_entries, m_seen;
    size_t m_checked = 0;  // the entry checked last
    std::vector<Item> m_items;
    std::vector<int> m_places;  // for each item, its index among the entries
    std::vector<Key> m_paths;
    int m_groupCount = 0;
    uint32_t m_groupVersion = 1;
};
