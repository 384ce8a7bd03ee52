#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

/// Places its active children in cells. It does so when asked, at the end of the frame on request, and of
/// that in which it was switched on. While it is off it leaves them alone; asking it switches it on again.
class UiGrid : public Component {
public:
    using Comparer = Callback<bool(Ref<Node>, Ref<Node>)>;  // whether the first comes before the second

    void Reposition();
    void RepositionNextFrame();
    void SetComparer(Comparer comparer) { m_comparer = std::move(comparer); }
    Vector2 CellSize() const { return m_cellSize; }
    void SetCellSize(Vector2 size) { m_cellSize = size; }
    int PerLine() const { return m_perLine; }
    void SetPerLine(int count) { m_perLine = count; }

    void OnEnable() override { m_isDue = true; }
    void LateUpdate() override;
    static void Describe(Fields<UiGrid>& fields);

private:
    Vector2 m_cellSize{200, 200};
    int m_perLine = 0;          // 0 is one line without end
    bool m_isVertical = false;  // lines run downwards instead of to the right
    Vector2 m_pivot{0, 1};      // of all cells, 0..1 from the lower left; the first cell's middle by default
    bool m_isKeptInPanel = false;
    bool m_isDue = false;
    Comparer m_comparer;
};

/// Places its active children in rows as high as their highest, columns as wide as their widest.
class UiTable : public Component {
public:
    void Reposition();
    void OnEnable() override { m_isDue = true; }
    void LateUpdate() override;
    static void Describe(Fields<UiTable>& fields);

private:
    int m_columns = 1;
    Vector2 m_padding;  // round each cell
    bool m_isDue = false;
};

/// Places its active children side by side about its node, as wide as they are now: an icon and its number,
/// however long that is. Or one below the other, as high as they are. One without length gets no place. With
/// too little room for them the node gets smaller.
class UiLine : public Component {
public:
    void Reposition();
    void LateUpdate() override { Reposition(); }
    static void Describe(Fields<UiLine>& fields);

private:
    float m_gap = 10;
    float m_room = 0;      // 0 is any
    float m_pivot = 0.5f;  // 0 begins at the node, 1 ends there
    bool m_isVertical = false;
};

/// The box of all widgets at and below a node, in the units of another; none without widgets.
/// Rays that turn all the time are left out: they would give the whole another size in each frame.
std::optional<Rect> UiBoundsOf(const Node& node, const Node& space);
