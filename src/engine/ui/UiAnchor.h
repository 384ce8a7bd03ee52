#pragma once
#include <optional>

#include "engine/drawing/ScreenComponent.h"

/// One edge of a widget held at a place of another node's rectangle: 0 is its left or lower edge, 1 the
/// other.
struct UiAnchorEdge {
    Ref<Node> target;  // by default the screen, or what the panel above keeps its parts in
    float at = 0;
    int offset = 0;  // whole units from there
    static void Describe(Fields<UiAnchorEdge>& fields);
};

/// Holds the edges of its widget, or without one of its panel's region, at other widgets, panels or the
/// screen; they are followed every frame. What is held at one side only keeps its size.
class UiAnchor : public ScreenComponent {
public:
    std::optional<UiAnchorEdge> left, right, bottom, top;
    Vector2 shift;  // from there, such as that of a pressed button

    /// Takes its place now, after those that it is held at. Every frame does so once all has moved.
    void Apply();

    void OnSight(bool isInSight) override;
    static void Describe(Fields<UiAnchor>& fields);
    static void ApplyAll();

private:
    struct Line;
    void ApplyOnce();
    void Place();
    float PlaceOf(const UiAnchorEdge& edge, bool isAcross) const;

    bool m_isDue = false;  // in this round, in which each takes its place once
};

/// Holds any node at the middle of a widget.
class UiFollow : public ScreenComponent {
public:
    Ref<Node> target;
    void OnSight(bool isInSight) override;
    static void Describe(Fields<UiFollow>& fields) { fields.Add<&UiFollow::target>(); }
    void Apply();
};
