#pragma once
#include "engine/core/Event.h"
#include "engine/ui/UiPanel.h"

class UiGrid;
class UiScrollBar;

/// Moves its content below a clipping panel on the same node, following fingers that no widget claims. It
/// stays at the start of its content until it is moved. Grid cells far outside the panel are taken out of
/// sight, so a long list only costs as much as its visible part.
class UiScrollView : public Component {
public:
    bool IsDragged() const { return m_isDragged; }
    /// Whether it moves too fast to aim at anything.
    bool IsGliding() const;
    /// Returns to the start of the content.
    void ResetPosition();
    /// 0 at the start, 1 at the end.
    void SetAmount(float share);
    float Amount() const;
    void MoveBy(float units);  // to the right or upwards
    /// For the mouse wheel and touchpads: up is towards the start, and so is left if it scrolls sideways.
    void Turn(Vector2 notches);
    void StopSpring();
    /// Glides until the node is in the middle of the panel, and calls back at the end.
    void CenterOn(const Node& node, float strength, Callback<void()> onFinished = {});
    /// Makes it measure the content again when next needed.
    void ContentChanged();
    Ref<Node> Content() const { return m_content; }
    Ref<UiPanel> Panel() const { return GetComponent<UiPanel>(); }
    /// How far the content must move to centre the node in the panel.
    float WayToMiddle(const Node& node) const;

    Event<> DragStarted;
    /// Also called after a press without a drag, and when the content has changed, as it may have to be
    /// centred again. The argument is how far momentum would still carry it.
    Event<float> DragEnded;

    void Awake() override;
    void Update() override;
    void LateUpdate() override;
    void OnDisable() override;
    static void Describe(Fields<UiScrollView>& fields);

    // Called for touches.
    void Press(bool isDown);
    void BeginDrag();
    void Drag(Vector2 units);

private:
    struct Span {
        float start, end;  // the content's positions at its start and its end
    };
    Span Places();
    float Place() const;
    void SetPlace(float place);
    void Show();
    void HideFarCells();
    float EndingRate() const { return std::max(m_momentum * 0.5f, 0.1f); }

    Ref<Node> m_content;  // the node's first child by default
    Ref<UiScrollBar> m_bar;
    bool m_isHorizontal = false;
    float m_margin = 0;         // extra space before and after the content
    bool m_isCentered = false;  // centres content that needs no scrolling
    float m_momentum = 8;       // the greater, the sooner the glide ends
    Rect m_box;                 // of the content, in its own units
    bool m_isMeasured = false;
    std::vector<Ref<UiGrid>> m_grids;  // grids in the content
    bool m_knowsGrids = false;
    bool m_isAtStart = true;  // it hasn't been moved yet
    bool m_isDragged = false, m_isPressed = false, m_isMoving = false;
    float m_speed = 0;  // units per second
    float m_way = 0;    // in this frame
};

/// While on, a drag of the scroll view above ends with one of the node's children centred.
class UiCenterOnChild : public Component {
public:
    /// With the template's strength, or a different one this time: 100 is almost immediate.
    void CenterOn(Ref<Node> child, std::optional<float> strength = {});
    Ref<Node> Centered() const { return m_centered; }
    Event<Ref<Node>> Finished;

    void Start() override;
    static void Describe(Fields<UiCenterOnChild>& fields);

private:
    void CenterOnNearest(float momentumWay);

    Ref<Node> m_centered;
    float m_strength = 8;
};
