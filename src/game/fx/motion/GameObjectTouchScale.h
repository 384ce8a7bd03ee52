#pragma once
#include "engine/core/Component.h"

/// Grows a place of the world map while it is pressed or hovered, and lets it shrink again. It rests in
/// between.
class GameObjectTouchScale : public Component {
public:
    static constexpr float scalePerSecond = 2;

    void Awake() override { m_originalScale = GetNode()->LocalScale(); }
    void Update() override;
    // Called in each frame in which it is.
    void Pressed() { Grow(maxScaleAddPressed); }
    void Hovered() { Grow(maxScaleAddHovered); }
    static void Describe(Fields<GameObjectTouchScale>& fields);

private:
    void Grow(float limit);

    float maxScaleAddPressed = 0.35f, maxScaleAddHovered = 0.16f;
    Vector3 m_originalScale;
    int m_framesWithNoIncrease = 0;
};
