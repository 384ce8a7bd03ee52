#pragma once
#include "engine/core/Event.h"
#include "engine/ui/UiPanel.h"

class UiGrid;
class UiScrollBar;

/// Moves its content below a clipping panel on the same node. Fingers that no widget keeps for itself move
/// it. It stays at the start of its content until somebody moves it. Cells of a grid that lie far outside of
/// the panel are taken out of sight, so a long list costs what is seen of it.
class UiScrollView : public Component {
public:
    bool IsDragged() const { return m_isDragged; }
    /// So fast that nobody can aim at what it brings.
    bool IsGliding() const;
    /// Back to the start of the content.
    void ResetPosition();
    /// 0 at the start, 1 at the end.
    void SetAmount(float share);
    float Amount() const;
    void MoveBy(float units);  // to the right or upwards
    /// By the mouse's wheel: up is towards the start.
    void Turn(float notches);
    void StopSpring();
    /// Glides until the node is in the middle of the panel; the notice comes at the end.
    void CenterOn(const Node& node, float strength, Callback<void()> onFinished = {});
    /// The content's size is measured afresh at the next use.
    void ContentChanged();
    Ref<Node> Content() const { return m_content; }
    Ref<UiPanel> Panel() const { return GetComponent<UiPanel>(); }
    /// How far the content must move to bring the node to the middle of the panel.
    float WayToMiddle(const Node& node) const;

    Event<> DragStarted;
    Event<float> DragEnded;  // how far momentum would still carry the content

    void Awake() override;
    void Update() override;
    void LateUpdate() override;
    void OnDisable() override;
    static void Describe(Fields<UiScrollView>& fields);

    // From the touches.
    void Press(bool isDown);
    void BeginDrag();
    void Drag(Vector2 units);

private:
    struct Span {
        float start, end;  // the places of the content at its start and at its end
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
    float m_margin = 0;         // before and after the content
    bool m_isCentered = false;  // content that needs no scrolling
    float m_momentum = 8;       // the greater, the sooner it ends
    Rect m_box;                 // of the content, in its own units
    bool m_isMeasured = false;
    std::vector<Ref<UiGrid>> m_grids;  // below the content
    bool m_knowsGrids = false;
    bool m_isAtStart = true;  // nobody moved it yet
    bool m_isDragged = false, m_isPressed = false, m_isMoving = false;
    float m_speed = 0;  // units a second
    float m_way = 0;    // in this frame
};

/// While it is on, a drag of the scroll view above ends with one of the node's children in the middle.
class UiCenterOnChild : public Component {
public:
    /// With the template's strength, or another one this time: 100 is nearly at once.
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
