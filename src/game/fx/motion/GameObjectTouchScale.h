#pragma once
#include "engine/core/Component.h"

/// Enlarges a place on the world map while it is pressed or hovered, and shrinks it again. Idle in between.
class GameObjectTouchScale : public Component {
public:
    static constexpr float scalePerSecond = 2;

    void Awake() override { m_originalScale = GetNode()->LocalScale(); }
    void Update() override;
    // Called in each frame in which it is pressed.
    void Pressed() { Grow(maxScaleAddPressed); }
    void Hovered() { Grow(maxScaleAddHovered); }
    static void Describe(Fields<GameObjectTouchScale>& fields);

private:
    void Grow(float limit);

    float maxScaleAddPressed = 0.35f, maxScaleAddHovered = 0.16f;
    Vector3 m_originalScale;
    int m_framesWithNoIncrease = 0;
};
