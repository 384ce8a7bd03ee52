#pragma once
#include "engine/core/Event.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiProgressBar.h"

/// Moves its content below a clipping panel on the same node. Fingers that no widget keeps for itself move
/// it.
class UiScrollView : public Component {
public:
    bool IsDragged() const { return m_isDragged; }
    /// Back to the start of the content.
    void ResetPosition();
    /// 0 at the start, 1 at the end. The bar follows on request.
    void SetAmount(float share, bool moveBar = true);
    float Amount() const;
    void MoveBy(float units);  // to the right or upwards
    void StopSpring();
    /// The content's size is measured afresh at the next use.
    void ContentChanged() { m_isMeasured = false; }
    Ref<Node> Content() const { return m_content; }
    Ref<UiPanel> Panel() const { return GetComponent<UiPanel>(); }

    Event<> DragStarted;
    Event<> Stopped;  // after a drag and its momentum

    void Awake() override;
    void Start() override;
    void Update() override;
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

    Ref<Node> m_content;  // the node's first child by default
    Ref<UiProgressBar> m_bar;
    bool m_isHorizontal = false;
    float m_momentum = 8;  // how fast it ends: the share that a second takes away
    Rect m_box;            // of the content, in its own units
    bool m_isMeasured = false;
    bool m_isDragged = false, m_isPressed = false, m_isMoving = false, m_isFromBar = false;
    float m_speed = 0;  // units a second
    float m_way = 0;    // in this frame
};

/// Brings the child nearest to the middle of the scroll view exactly there.
class UiCenterOnChild : public Component {
public:
    /// With the strength of the next glide only: 100 is at once.
    void CenterOn(Ref<Node> child, float strength = 8);
    Ref<Node> Centered() const { return m_centered; }
    Event<Ref<Node>> Finished;

    void Start() override;
    static void Describe(Fields<UiCenterOnChild>& fields);

private:
    void CenterOnNearest();
    Ref<Node> m_centered;
};
