#pragma once
#include <optional>

#include "engine/core/Component.h"

/// Moves a widget on the board as little as needed to fit it between what frames the screen.
class Component_StaysInView : public Component {
public:
    void Awake() override { m_place = GetNode()->LocalPosition(); }
    void LateUpdate() override;

private:
    Vector3 m_place;  // its place when there is room
};

/// Moves a sign on the board out from under what frames the screen. It only moves a short way, and not over
/// the next sign: if that isn't enough, it slides off the edge instead of sticking out from behind a tag.
class Component_KeepsOffFrame : public Component {
public:
    void Awake() override;
    void LateUpdate() override;
    /// While its place is out of view, it waits at the screen's edge, unless another such sign is closer, or
    /// the player is looking closely at something.
    void SetAsksForTap(bool asksForTap) { m_asksForTap = asksForTap; }
    static void Describe(Fields<Component_KeepsOffFrame>& fields);

private:
    bool IsShown() const { return m_place && GetNode()->IsActiveInTree(); }
    bool WaitsAtEdge(const Rect& view) const;
    /// The area that it covers when moved that far.
    Rect PlaceAfter(Vector2 way) const;
    /// The same, moved on until it is clear of signs that are closer to their own places.
    Rect PlacePastOthers(Vector2 way) const;

    Rect m_sign;          // its area, relative to its node
    Vector2 m_way{1, 1};  // the maximum distance
    bool m_asksForTap = false;
    std::optional<Vector3> m_place;
    std::optional<Rect> m_taken;  // the part of the view that it covers
    float m_away = 0;             // how far the frame currently moves it
    float m_shareOut = 0;         // share of the way off the edge
};
