#include "engine/ui/UiGrid.h"

#include <algorithm>

#include "engine/motion/TweenComponent.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiWidget.h"

namespace {
std::vector<Ref<Node>> ActiveChildren(const Component& component) {
    std::vector<Ref<Node>> children;
    for (Ref<Node> child : component.GetNode()->Children())
        if (child->IsActiveSelf()) children.push_back(child);
    return children;
}

/// After moving farther than `sway`, a press there may be meant for what was in that place before.
void Place(Node& node, const Vector3& position, float sway) {
    float way = (position - node.LocalPosition()).Length();
    if (way > 0) node.SetLocalPosition(position);
    if (way > sway) UiIntent::RenewMoved(node);
}

void TellScrollView(const Component& layout) {
    if (Ref<UiScrollView> view = layout.GetComponentInParent<UiScrollView>()) view->ContentChanged();
}
}  // namespace

std::optional<Rect> UiBoundsOf(const Node& node, const Node& space) {
    Matrix toSpace = space.WorldMatrix().Inverse();
    std::optional<Bounds> all;
    node.ForEachInTree(false, [&](Node& each) {
        Ref<UiWidget> widget = each.GetComponent<UiWidget>();
        if (!widget || !widget->IsOn()) return;
        Ref<RotationTween> turning = each.GetComponent<RotationTween>();
        if (turning && turning->loop == TweenLoop::Loop) return;
        Rect place = widget->LocalRect();
        Bounds flat{{place.x, place.y}, {place.x + place.width, place.y + place.height}};
        Bounds box = (toSpace * each.WorldMatrix()).Box(flat);
        all ? all->Include(box) : void(all = box);
    });
    if (!all) return {};
    return Rect{all->min.x, all->min.y, all->max.x - all->min.x, all->max.y - all->min.y};
}

void UiGrid::RepositionNextFrame() {
    SetEnabled(true);
    m_isDue = true;
}

void UiGrid::LateUpdate() {
    if (m_isDue) Reposition();
}

void UiGrid::Reposition() {
    SetEnabled(true);
    m_isDue = false;
    std::vector<Ref<Node>> children = ActiveChildren(*this);
    if (m_comparer)
        std::ranges::stable_sort(children,
                                 [&](const Ref<Node>& a, const Ref<Node>& b) { return m_comparer(a, b); });
    int count = int(children.size()), perLine = m_perLine > 0 ? m_perLine : std::max(count, 1);
    int lines = (count + perLine - 1) / perLine, along = std::min(perLine, count);
    // From the middle of the first cell to the middle of the last.
    Vector2 spread{float(std::max((m_isVertical ? lines : along) - 1, 0)) * m_cellSize.x,
                   float(std::max((m_isVertical ? along : lines) - 1, 0)) * m_cellSize.y};
    Vector2 start{-spread.x * m_pivot.x, spread.y * (1 - m_pivot.y)};
    float sway = std::min(m_cellSize.x, m_cellSize.y) / 2;
    for (int i = 0; i < count; ++i) {
        int column = m_isVertical ? i / perLine : i % perLine, row = m_isVertical ? i % perLine : i / perLine;
        float z = children[size_t(i)]->LocalPosition().z;
        Place(*children[size_t(i)],
              {start.x + float(column) * m_cellSize.x, start.y - float(row) * m_cellSize.y, z}, sway);
    }
    if (m_isKeptInPanel)
        if (Ref<UiPanel> panel = GetComponentInParent<UiPanel>())
            if (auto box = UiBoundsOf(*GetNode(), *panel->GetNode())) {
                Rect region = panel->Region();
                Vector2 way{std::max(region.x - box->x, 0.f) +
                                std::min(region.x + region.width - box->x - box->width, 0.f),
                            std::max(region.y - box->y, 0.f) +
                                std::min(region.y + region.height - box->y - box->height, 0.f)};
                GetNode()->SetLocalPosition(GetNode()->LocalPosition() + Vector3(way));
            }
    TellScrollView(*this);
}

void UiGrid::Describe(Fields<UiGrid>& fields) {
    fields.Add("cellSize", &UiGrid::m_cellSize).Add("perLine", &UiGrid::m_perLine);
    fields.Add("vertical", &UiGrid::m_isVertical).Add("pivot", &UiGrid::m_pivot);
    fields.Add("keptInPanel", &UiGrid::m_isKeptInPanel);
}

void UiLine::Reposition() {
    struct Part {
        Ref<Node> node;
        float before, length;  // the part of its length before its node, going right or down
    };
    float length = -m_gap;
    std::vector<Part> parts;
    for (Ref<Node> child : GetNode()->Children())
        if (Ref<UiWidget> widget = child->IsActiveSelf() ? child->GetComponent<UiWidget>() : nullptr) {
            Rect rect = widget->LocalRect();
            Vector3 scale = child->LocalScale();
            parts.push_back(m_isVertical
                                ? Part{child, (rect.y + rect.height) * scale.y, rect.height * scale.y}
                                : Part{child, -rect.x * scale.x, rect.width * scale.x});
            if (parts.back().length <= 0)
                parts.pop_back();
            else
                length += parts.back().length + m_gap;
        }
    float at = -std::max(length, 0.f) * m_pivot;
    for (const Part& part : parts) {
        Vector3 position = part.node->LocalPosition();
        (m_isVertical ? position.y : position.x) = m_isVertical ? -at - part.before : at + part.before;
        Place(*part.node, position, part.length / 2);
        at += part.length + m_gap;
    }
    if (m_room <= 0) return;
    float scale = length > m_room ? m_room / length : 1;
    if (GetNode()->LocalScale().x != scale) GetNode()->SetLocalScale({scale, scale, 1});
}

void UiLine::Describe(Fields<UiLine>& fields) {
    fields.Add("gap", &UiLine::m_gap).Add("room", &UiLine::m_room).Add("pivot", &UiLine::m_pivot);
    fields.Add("vertical", &UiLine::m_isVertical);
}

void UiTable::LateUpdate() {
    if (m_isDue) Reposition();
}

void UiTable::Reposition() {
    m_isDue = false;
    std::vector<Ref<Node>> children = ActiveChildren(*this);
    size_t columns = size_t(std::max(m_columns, 1)), rows = (children.size() + columns - 1) / columns;
    std::vector<float> widths(columns), heights(rows);
    std::vector<Rect> boxes;
    for (size_t i = 0; i < children.size(); ++i) {
        Rect box = UiBoundsOf(*children[i], *children[i]).value_or(Rect());
        boxes.push_back(box);
        widths[i % columns] = std::max(widths[i % columns], box.width + 2 * m_padding.x);
        heights[i / columns] = std::max(heights[i / columns], box.height + 2 * m_padding.y);
    }
    float y = 0;
    for (size_t row = 0; row < rows; ++row) {
        float x = 0;
        for (size_t column = 0; column < columns && row * columns + column < children.size(); ++column) {
            size_t i = row * columns + column;
            // Aligns each child's upper left corner with its cell's.
            children[i]->SetLocalPosition({x + m_padding.x - boxes[i].x,
                                           y - m_padding.y - boxes[i].y - boxes[i].height,
                                           children[i]->LocalPosition().z});
            x += widths[column];
        }
        y -= heights[row];
    }
    TellScrollView(*this);
}

void UiTable::Describe(Fields<UiTable>& fields) {
    fields.Add("columns", &UiTable::m_columns).Add("padding", &UiTable::m_padding);
}
