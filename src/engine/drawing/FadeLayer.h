#pragma once
#include "engine/drawing/Renderer.h"

/// Darkens all that its camera shows, from clear (0) to black (1), in front of its whole layer.
class FadeLayer : public Renderer {
public:
    FadeLayer();
    float Opacity() const { return m_opacity; }
    void SetOpacity(float opacity) { m_opacity = opacity; }

    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

private:
    float m_opacity = 0;
};
