#include "engine/drawing/Stage.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/World.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ClipArea.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/SortingGroup.h"

namespace {
/// What the clipping panels above a renderer leave of it.
std::optional<Rect> ClipAbove(const Node& node) {
    for (Ref<Node> above = node.Parent(); above; above = above->Parent())
        if (Ref<IClipArea> panel = above->GetComponent<IClipArea>())
            if (std::optional<Rect> area = panel->ClipArea()) return area;
    return {};
}

bool Touches(const Rect& view, const Bounds& box) {
    return box.max.x >= view.x && box.min.x <= view.x + view.width && box.max.y >= view.y &&
           box.min.y <= view.y + view.height;
}
}  // namespace

Stage& Stage::Get() {
    return Static<Stage>();
}
uint32_t Stage::NextAge() {
    struct Ages {
        uint32_t next = 0;
    };
    return Static<Ages>().next++;
}

void Stage::Put(Renderer& renderer, std::vector<Renderer*>& list) {
    renderer.m_list = &list;
    renderer.m_place = list.size();
    renderer.m_stillFor = 0;
    list.push_back(&renderer);
}
void Stage::Take(Renderer& renderer) {
    std::vector<Renderer*>& list = *std::exchange(renderer.m_list, nullptr);
    list.back()->m_place = renderer.m_place;
    list[renderer.m_place] = list.back();
    list.pop_back();
}

void Stage::Add(Renderer& renderer) {
    Put(renderer, m_moving);
}
void Stage::Remove(Renderer& renderer) {
    if (renderer.m_list) Take(renderer);
}

void Stage::Stir(Renderer& renderer) {
    if (renderer.m_list == &m_moving) return;
    Take(renderer);
    Put(renderer, m_moving);
}
void Stage::StirAll() {
    for (auto& [square, block] : m_blocks)
        while (!block.renderers.empty()) Stir(*block.renderers.back());
    m_blocks.Clear();
}

bool Stage::Settle(Renderer& renderer, const Bounds& box) {
    constexpr int k_patience = 30;
    constexpr float k_side = 8;  // world units
    Node& node = *renderer.GetNode();
    uint32_t version = node.TransformVersion();
    if (std::exchange(renderer.m_askedVersion, version) != version) renderer.m_stillFor = 0;
    if (++renderer.m_stillFor < k_patience || !renderer.TellsOfItsBox()) return false;
    auto square = [](float middle) { return uint64_t(uint16_t(int(std::floor(middle / k_side)))); };
    Vector3 middle = box.Center();
    uint64_t key = uint64_t(node.Layer()) << 32 | square(middle.x) << 16 | square(middle.y);
    Block* block = m_blocks.Find(key);
    if (!block) block = &m_blocks.Add(key, Block{node.Layer(), box, {}});
    block->box.Include(box);
    node.TellNextMove();
    Take(renderer);
    Put(renderer, block->renderers);
    return true;
}

void Stage::GroupsChanged(int added) {
    m_groupCount += added;
    ++m_groupVersion;
}

Stage::Key Stage::KeyOf(const Node& node, int queue, int layer, int order, uint32_t age) {
    // As whole numbers that sort like the values themselves.
    auto sortable = [](int value) { return uint64_t(uint32_t(value) ^ 0x80000000u); };
    uint32_t z = std::bit_cast<uint32_t>(node.WorldMatrix().origin.z + 0.f);
    z = z & 0x80000000u ? ~z : z | 0x80000000u;
    uint64_t queueAndLayer =
        uint64_t(uint32_t(Clamp(queue, 0, k_lastQueue))) << 8 | uint8_t(Clamp(layer, -128, 127) + 128);
    return {queueAndLayer << 32 | sortable(order), uint64_t(~z) << 32 | age};
}

SortingGroup* Stage::GroupAt(Ref<Node> node) {
    for (; node; node = node->Parent())
        if (Ref<SortingGroup> group = node->GetComponent<SortingGroup>(); group && group->IsOn())
            return group.Get();
    return nullptr;
}

SortingGroup* Stage::GroupOf(Renderer& renderer) {
    // A node that gets another parent counts as moved.
    uint64_t version = uint64_t(m_groupVersion) << 32 | renderer.GetNode()->TransformVersion();
    if (renderer.m_groupVersion != version) {
        renderer.m_groupVersion = version;
        renderer.m_group = GroupAt(renderer.GetNode());
    }
    return renderer.m_group.Get();
}

void Stage::AddItem(Renderer& renderer) {
    int queue = renderer.Queue();
    const Node& node = *renderer.GetNode();
    Item item{KeyOf(node, queue, renderer.SortingLayer(), renderer.Order(), renderer.m_age), &renderer};
    SortingGroup* group = m_groupCount > 0 ? GroupOf(renderer) : nullptr;
    if (group) {
        item.path = uint32_t(m_paths.size());
        m_paths.push_back(item.key);
        for (; group; group = GroupAt(group->GetNode()->Parent()))
            m_paths.push_back(
                KeyOf(*group->GetNode(), queue, group->SortingLayer(), group->Order(), group->m_age));
        item.key = m_paths.back();
        m_paths.pop_back();
        std::reverse(m_paths.begin() + item.path, m_paths.end());
        item.length = uint32_t(m_paths.size()) - item.path;
    }
    m_items.push_back(item);
}

bool Stage::IsBehind(const Item& a, const Item& b) const {
    if (a.key != b.key) return a.key < b.key;
    auto path = m_paths.begin();
    return std::lexicographical_compare(path + a.path, path + a.path + a.length, path + b.path,
                                        path + b.path + b.length);
}

// From one frame to the next few change their places. So all are taken in their old order, and only those
// that no longer fit in are sorted.
void Stage::SortItems() {
    auto isBehind = [&](const Item& a, const Item& b) { return IsBehind(a, b); };
    constexpr uint32_t k_none = ~0u;
    uint32_t last = 0;
    for (const Item& item : m_items) last = std::max(last, item.renderer->m_rank);
    m_byRank.assign(last + 1, k_none);
    m_fitting.clear();
    m_others.clear();
    for (uint32_t i = 0; i < m_items.size(); ++i) {
        uint32_t& place = m_byRank[m_items[i].renderer->m_rank];
        if (place == k_none)
            place = i;
        else
            m_others.push_back(m_items[i]);
    }
    for (uint32_t i : m_byRank) {
        if (i == k_none) continue;
        if (m_fitting.empty() || !IsBehind(m_items[i], m_fitting.back())) {
            m_fitting.push_back(m_items[i]);
        } else {  // either of the two may be the one that moved
            m_others.push_back(m_items[i]);
            m_others.push_back(m_fitting.back());
            m_fitting.pop_back();
        }
    }
    std::sort(m_others.begin(), m_others.end(), isBehind);
    std::merge(m_fitting.begin(), m_fitting.end(), m_others.begin(), m_others.end(), m_items.begin(),
               isBehind);
    for (uint32_t i = 0; i < m_items.size(); ++i) m_items[i].renderer->m_rank = i;
}

void Stage::Draw(Painter& painter, const Camera& camera) {
    m_items.clear();
    m_paths.clear();
    Rect view = camera.View();
    for (const auto& [square, block] : m_blocks) {
        if (!camera.Sees(block.layer) || !Touches(view, block.box)) continue;
        for (Renderer* renderer : block.renderers)
            if (Touches(view, renderer->WorldBounds())) AddItem(*renderer);
    }
    for (size_t i = 0; i < m_moving.size();) {
        Renderer& renderer = *m_moving[i];
        bool isSettled = false;
        if (camera.Sees(renderer.GetNode()->Layer()))
            Guarded(renderer, "LocalBounds", [&] {
                Bounds box = renderer.WorldBounds();
                if (Touches(view, box)) AddItem(renderer);
                isSettled = Settle(renderer, box);
            });
        i += !isSettled;  // else another one is in its place
    }
    SortItems();
    for (const Item& item : m_items) {
        Renderer& renderer = *item.renderer;
        Guarded(renderer, "Draw", [&] {
            painter.Clip(renderer.Mask() == MaskInteraction::Inside ? ClipAbove(*renderer.GetNode())
                                                                    : std::nullopt);
            renderer.Draw(painter);
        });
    }
    painter.Clip({});
}
