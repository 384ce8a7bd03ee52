#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

/// Places its active children in cells: when asked, at the end of the frame on request, and when it is
/// switched on. While off it leaves them alone; asking it switches it on again.
class UiGrid : public Component {
public:
    using Comparer = Callback<bool(Ref<Node>, Ref<Node>)>;  // whether the first comes before the second

    void Reposition();
    void RepositionNextFrame();
    void SetComparer(Comparer comparer) { m_comparer = std::move(comparer); }
    Vector2 CellSize() const { return m_cellSize; }
    void SetCellSize(Vector2 size) { m_cellSize = size; }
    void SetPerLine(int count) { m_perLine = count; }

    void OnEnable() override { m_isDue = true; }
    void LateUpdate() override;
    static void Describe(Fields<UiGrid>& fields);

private:
    Vector2 m_cellSize{200, 200};
    int m_perLine = 0;          // 0: a single line without end
    bool m_isVertical = false;  // lines run downwards instead of to the right
    Vector2 m_pivot{0, 1};      // of all cells, 0..1 from the lower left; by default, the first cell's middle
    bool m_isKeptInPanel = false;
    bool m_isDue = false;
    Comparer m_comparer;
};

/// Places its active children in rows and columns that fit their largest children.
class UiTable : public Component {
public:
    void Reposition();
    void OnEnable() override { m_isDue = true; }
    void LateUpdate() override;
    static void Describe(Fields<UiTable>& fields);

private:
    int m_columns = 1;
    Vector2 m_padding;  // around each cell
    bool m_isDue = false;
};

/// Places its active children in a line around its node, using their current widths: for example an icon and
/// its number. Or one below the other, using their heights. Empty ones take no space. If there is too little
/// room, the node is scaled down.
class UiLine : public Component {
public:
    void Reposition();
    void LateUpdate() override { Reposition(); }
    static void Describe(Fields<UiLine>& fields);

private:
    float m_gap = 10;
    float m_room = 0;      // 0: unlimited
    float m_pivot = 0.5f;  // 0: starts at the node, 1: ends there
    bool m_isVertical = false;
};

/// The box around all widgets at and below a node, in another node's units; none without widgets. Leaves out
/// constantly turning rays, which would change the size in every frame.
std::optional<Rect> UiBoundsOf(const Node& node, const Node& space);
