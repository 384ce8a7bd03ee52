#pragma once
#include <optional>

#include "engine/core/Component.h"

/// Moves a widget that stands on the board as little as needed to show all of it between what frames the
/// screen.
class Component_StaysInView : public Component {
public:
    void Awake() override { m_place = GetNode()->LocalPosition(); }
    void LateUpdate() override;

private:
    Vector3 m_place;  // where it lies when there is room
};

/// Moves a sign of the board out from under what frames the screen. It goes a short way only, and not over
/// the next sign: where that is not enough, it slides over the edge instead of looking out from behind a tag.
class Component_KeepsOffFrame : public Component {
public:
    void Awake() override;
    void LateUpdate() override;
    /// While its place is out of sight, and no other that asks is nearer, it waits at the screen's edge,
    /// unless the player looks at something closely.
    void SetAsksForTap(bool asksForTap) { m_asksForTap = asksForTap; }
    static void Describe(Fields<Component_KeepsOffFrame>& fields);

private:
    bool IsShown() const { return m_place && GetNode()->IsActiveInTree(); }
    bool WaitsAtEdge(const Rect& view) const;
    /// What it covers so far from where it belongs.
    Rect PlaceAfter(Vector2 way) const;
    /// The same, moved on until it has left the signs there that are nearer to where they belong.
    Rect PlacePastOthers(Vector2 way) const;

    Rect m_sign;          // what it covers about its node
    Vector2 m_way{1, 1};  // the farthest
    bool m_asksForTap = false;
    std::optional<Vector3> m_place;
    std::optional<Rect> m_taken;  // of the view
    float m_away = 0;             // how far the frame moves it
    float m_shareOut = 0;         // of the way over the edge
};
