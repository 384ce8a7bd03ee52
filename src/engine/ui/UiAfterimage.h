#pragma once
#include "engine/drawing/Recording.h"
#include "engine/ui/UiWidget.h"

/// A last picture of a view on its way out. The view itself is gone, and nothing can be touched.
class UiAfterimage : public UiWidget {
public:
    /// How it leaves: how far down, rotating around its middle. Usually like a page, behind what comes next.
    struct Motion {
        float seconds = 0.18f, fall = 40, degrees = 0;
        bool isFading = true, isInFront = false;
    };
    /// Call it before the view is switched off.
    static void Leave(Ref<Node> view) { Leave(view, {}); }
    static void Leave(Ref<Node> view, Motion motion);

    void Update() override;
    void OnDisable() override;
    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

private:
    Recording m_staying, m_picture;  // parts held at the screen's edges don't fall
    Motion m_motion;
    Vector2 m_middle;   // in the world
    float m_share = 0;  // elapsed share of its time
};
