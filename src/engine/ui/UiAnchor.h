#pragma once
#include <optional>

#include "engine/drawing/ScreenComponent.h"

/// One edge of a widget, tied to a place in another node's rectangle: 0 is its left or
/// lower edge, 1 the other.
struct UiAnchorEdge {
    Ref<Node> target;  // defaults to the screen, or to the area in which the panel above keeps its parts
    float at = 0;
    int offset = 0;  // in whole units
    static void Describe(Fields<UiAnchorEdge>& fields);
};

/// Ties the edges of its widget, or without one, of its panel's region, to other widgets, panels or the
/// screen, and follows them every frame. If only one side is tied, it keeps its size.
class UiAnchor : public ScreenComponent {
public:
    std::optional<UiAnchorEdge> left, right, bottom, top;
    Vector2 shift;  // added to that, for example by a pressed button

    /// Updates its place now, after those it is tied to. Every frame does so, once everything has moved.
    void Apply();

    void OnSight(bool isInSight) override;
    static void Describe(Fields<UiAnchor>& fields);
    static void ApplyAll();

private:
    struct Line;
    void ApplyOnce();
    void Place();
    float PlaceOf(const UiAnchorEdge& edge, bool isAcross) const;

    bool m_isDue = false;  // still to be updated in this round
};

/// Keeps any node at the middle of a widget.
class UiFollow : public ScreenComponent {
public:
    Ref<Node> target;
    void OnSight(bool isInSight) override;
    static void Describe(Fields<UiFollow>& fields) { fields.Add<&UiFollow::target>(); }
    void Apply();
};
