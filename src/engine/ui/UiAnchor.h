#pragma once
#include "engine/core/Component.h"

/// One edge of a widget held at a place of another node's rectangle: 0 is its left or lower edge, 1 the
/// other.
struct UiAnchorEdge {
    Ref<Node> target;  // the whole screen by default
    float at = 0;
    int offset = 0;  // whole units from there
    static void Describe(Fields<UiAnchorEdge>& fields);
};

/// Holds the edges of its widget at other widgets, panels or the screen; they are followed every frame. A
/// widget held at one side only keeps its size.
class UiAnchor : public Component {
public:
    std::optional<UiAnchorEdge> left, right, bottom, top;

    /// Every frame does the same once all has moved.
    void Apply();

    void OnEnable() override;
    void OnDisable() override;
    static void Describe(Fields<UiAnchor>& fields);
    static void ApplyAll();

private:
    int m_lastFrame = -1;
};

/// Holds any node at the middle of a widget.
class UiFollow : public Component {
public:
    Ref<Node> target;
    void OnEnable() override;
    void OnDisable() override;
    static void Describe(Fields<UiFollow>& fields) { fields.Add("target", &UiFollow::target); }
    void Apply();
};
