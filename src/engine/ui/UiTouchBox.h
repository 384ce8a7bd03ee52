#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/drawing/ScreenComponent.h"

/// What a component on a touched node can hear. All that are enabled hear it, in their order on the node.
struct IUiTouchable {
    virtual ~IUiTouchable() = default;
    virtual void OnUiPress(bool /*isDown*/) {}
    virtual void OnUiClick() {}
    virtual void OnUiDragStart() {}
    virtual void OnUiDrag(Vector2 /*units*/) {}  // the way since the last one, in the node's parent's units
    virtual void OnUiDragEnd() {}
    /// Otherwise a drag on this node moves the scroll view above it.
    virtual bool TakesDrags() const { return false; }
};

/// Where fingers meet the interface. The topmost one under a finger gets all that the finger does until it
/// leaves the screen; a box that nobody listens to blocks what lies below. Without a size of its own it
/// covers the widget on its node, or the panel's region.
class UiTouchBox : public ScreenComponent {
public:
    void OnSight(bool isInSight) override;

    bool Covers(Vector2 world) const;
    Rect LocalRect() const;
    void SetRect(Rect rect) { m_rect = rect; }
    /// Grows the box about its middle.
    void SetScale(float scale) { m_scale = scale; }
    /// As large as the text is now that its node shows.
    void FitToText();
    /// The drawing place of its widget; else right behind the panel's widgets, or the lowest one below it.
    int Order() const;

    // For code; templates bind `onClick` and the like.
    Event<> Clicked;
    Event<bool> Pressed, Hovered;
    Event<> LongPressed;  // held for a second without a drag
    Event<> DragStarted, DragEnded;
    Event<Vector2> Dragged;

    static void Describe(Fields<UiTouchBox>& fields);

private:
    friend class UiEvents;
    friend class UiIntent;
    double m_hearsFrom = 0;      // on the clock of `UiIntent`
    bool m_wasAskedFor = false;  // by a click: until then it hears all but a second one
    double m_delay = 0;          // how much later than others it hears once it's there, or sooner
    int m_leftSight = -1;        // the frame
    Rect m_rect;
    float m_scale = 1;
    Bindings m_onClick, m_onPress, m_onHover;
};

/// Marks the camera of the interface: it is asked first for what lies under a finger, then the game's camera.
class UiEventCamera : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};
