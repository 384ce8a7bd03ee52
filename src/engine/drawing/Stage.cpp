#include "engine/drawing/Stage.h"

#include <algorithm>
#include <bit>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ClipArea.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/SortingGroup.h"

namespace {
/// What the clipping panels above a renderer leave visible.
std::optional<Rect> ClipAbove(const Node& node) {
    for (Ref<Node> above = node.Parent(); above; above = above->Parent())
        if (Ref<IClipArea> panel = above->GetComponent<IClipArea>())
            if (std::optional<Rect> area = panel->ClipArea()) return area;
    return {};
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
    renderer.m_place = int(m_entries.size());
    m_entries.push_back({&renderer, uint8_t(renderer.GetNode()->Layer())});
}
void Stage::Remove(Renderer& renderer) {
    if (renderer.m_place < 0) return;
    m_entries.back().renderer->m_place = renderer.m_place;
    m_entries[size_t(renderer.m_place)] = m_entries.back();
    m_entries.pop_back();
    renderer.m_place = -1;
}

void Stage::Forget(const Renderer& renderer) {
    if (renderer.m_place < 0) return;
    Entry& entry = m_entries[size_t(renderer.m_place)];
    entry.isStill = false;
    entry.layer = uint8_t(renderer.GetNode()->Layer());
}
void Stage::ForgetAll() {
    for (Entry& entry : m_entries) entry.isStill = false;
}

void Stage::GroupsChanged(int added) {
    m_groupCount += added;
    ++m_groupVersion;
}

Stage::Key Stage::KeyOf(const Node& node, int queue, int layer, int order, uint32_t age) {
    // As integers that sort like the values themselves.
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
    // A node that gets another parent also counts as moved.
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

// Visible entries swap places with each other, so that the next picture finds them nearly in order: this
// makes sorting much faster.
void Stage::SortItems() {
    m_places.clear();
    for (const Item& item : m_items) m_places.push_back(item.renderer->m_place);
    std::sort(m_items.begin(), m_items.end(), [&](const Item& a, const Item& b) {
        if (a.key != b.key) return a.key < b.key;
        auto path = m_paths.begin();
        return std::lexicographical_compare(path + a.path, path + a.path + a.length, path + b.path,
                                            path + b.path + b.length);
    });
    m_seen.clear();
    for (const Item& item : m_items) m_seen.push_back(m_entries[size_t(item.renderer->m_place)]);
    for (size_t i = 0; i < m_seen.size(); ++i) {
        m_entries[size_t(m_places[i])] = m_seen[i];
        m_seen[i].renderer->m_place = m_places[i];
    }
}

void Stage::Measure(Entry& entry) {
    Renderer& renderer = *entry.renderer;
    Bounds box = renderer.WorldBounds();
    entry.min = box.min;
    entry.max = box.max;
    // Things that keep moving are asked anyway, which is cheaper than being told.
    uint32_t version = renderer.GetNode()->TransformVersion();
    entry.isStill = entry.version == version && renderer.TellsOfItsBox();
    entry.version = version;
    if (entry.isStill) renderer.GetNode()->TellNextMove();
}

// A renderer that forgets `BoxChanged` would vanish, or be drawn in vain, so each picture checks one more.
void Stage::CheckNext() {
    if (m_entries.empty()) return;
    Entry& entry = m_entries[++m_checked % m_entries.size()];
    if (!entry.isStill) return;
    Bounds box = entry.renderer->WorldBounds();
    if (Vector2(box.min) == entry.min && Vector2(box.max) == entry.max) return;
    entry.isStill = false;
    LogError(entry.renderer->GetNode()->Path() + " has another box and didn't tell");
}

void Stage::Draw(Painter& painter, const Camera& camera, const Choice& isWanted) {
    m_items.clear();
    m_paths.clear();
    Rect view = camera.View();
    float right = view.x + view.width, top = view.y + view.height;
    for (Entry& entry : m_entries) {
        if (!camera.Sees(entry.layer)) continue;
        if (!entry.isStill && !Guarded(*entry.renderer, "LocalBounds", [&] { Measure(entry); })) continue;
        if (entry.max.x < view.x || entry.min.x > right || entry.max.y < view.y || entry.min.y > top)
            continue;
        if (isWanted && !isWanted(*entry.renderer->GetNode())) continue;
        AddItem(*entry.renderer);
    }
    SortItems();
    CheckNext();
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
