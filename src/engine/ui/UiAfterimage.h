#pragma once
#include "engine/drawing/Recording.h"
#include "engine/ui/UiWidget.h"

/// What a view showed last, on its way out of sight. Nothing of the view itself lives on, and nothing can be
/// touched.
class UiAfterimage : public UiWidget {
public:
    /// How it goes: so far down, turning about its middle. Usually as pages do, behind what comes next.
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
    Recording m_staying, m_picture;  // what is held at the screen's edges doesn't fall
    Motion m_motion;
    Vector2 m_middle;   // in the world
    float m_share = 0;  // of its time
};
