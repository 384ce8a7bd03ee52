#include "engine/drawing/Stage.h"

#include <algorithm>
#include <bit>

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

void Stage::Add(Renderer& renderer) {
    renderer.m_place = int(m_renderers.size());
    m_renderers.push_back(&renderer);
}

void Stage::Remove(Renderer& renderer) {
    if (renderer.m_place < 0) return;
    m_renderers.back()->m_place = renderer.m_place;
    m_renderers[size_t(renderer.m_place)] = m_renderers.back();
    m_renderers.pop_back();
    renderer.m_place = -1;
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

void Stage::Draw(Painter& painter, const Camera& camera, const Choice& isWanted) {
    m_items.clear();
    m_paths.clear();
    Rect view = camera.View();
    for (Renderer* renderer : m_renderers)
        if (camera.Sees(renderer->GetNode()->Layer()) && (!isWanted || isWanted(*renderer->GetNode())))
            Guarded(*renderer, "LocalBounds", [&] {
                if (Touches(view, renderer->WorldBounds())) AddItem(*renderer);
            });
    std::sort(m_items.begin(), m_items.end(), [&](const Item& a, const Item& b) {
        if (a.key != b.key) return a.key < b.key;
        auto path = m_paths.begin();
        return std::lexicographical_compare(path + a.path, path + a.path + a.length, path + b.path,
                                            path + b.path + b.length);
    });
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
