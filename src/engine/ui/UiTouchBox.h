#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/drawing/ScreenComponent.h"

/// What a component on a touched node can be told. All enabled ones are called, in their order on the node.
struct IUiTouchable {
    virtual ~IUiTouchable() = default;
    virtual void OnUiPress(bool /*isDown*/) {}
    virtual void OnUiClick() {}
    virtual void OnUiDragStart() {}
    virtual void OnUiDrag(Vector2 /*units*/) {}  // the way since the last call, in the parent's units
    virtual void OnUiDragEnd() {}
    /// If false, a drag on this node moves the scroll view above it.
    virtual bool TakesDrags() const { return false; }
};

/// Where fingers meet the interface. The topmost box under a finger gets everything that the finger does
/// until it is lifted; even a box without listeners blocks what is below it. Without its own size, it covers
/// the widget on its node, or the panel's region.
class UiTouchBox : public ScreenComponent {
public:
    void OnSight(bool isInSight) override;

    bool Covers(Vector2 world) const;
    Rect LocalRect() const;
    void SetRect(Rect rect) { m_rect = rect; }
    /// Scales the box around its middle.
    void SetScale(float scale) { m_scale = scale; }
    /// Fits it to the text that its node now shows.
    void FitToText();
    /// Its widget's draw order; without one, just behind the panel's widgets, or the lowest one below it.
    int Order() const;

    // For code; templates use `onClick` and similar bindings.
    Event<> Clicked;
    Event<bool> Pressed, Hovered;
    Event<> LongPressed;  // held for a second without a drag
    Event<> DragStarted, DragEnded;
    Event<Vector2> Dragged;

    static void Describe(Fields<UiTouchBox>& fields);

private:
    friend class UiEvents;
    friend class UiIntent;
    double m_hearsFrom = 0;      // when it starts to accept presses, on the clock of `UiIntent`
    bool m_wasAskedFor = false;  // it appeared after a click: until then it accepts all but a second one
    double m_delay = 0;          // extra delay before it accepts presses; may be negative
    int m_leftSight = -1;        // the frame in which it was hidden
    Rect m_rect;
    float m_scale = 1;
    Bindings m_onClick, m_onPress, m_onHover;
};

/// Marks the interface's camera: it is checked first for what is under a finger, then the game's camera.
class UiEventCamera : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};
