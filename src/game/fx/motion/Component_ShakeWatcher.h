#pragma once
#include "engine/core/Component.h"

/// On a node that only shakes can move: how far they moved it in this frame, so that the camera can join in.
class Component_ShakeWatcher : public Component {
public:
    Vector2 ShakeAmountThisFrame;

    void Start() override { m_lastFramePosition = GetNode()->LocalPosition(); }
    void Update() override {
        Vector2 place = GetNode()->LocalPosition();
        ShakeAmountThisFrame = place - m_lastFramePosition;
        m_lastFramePosition = place;
    }

private:
    Vector2 m_lastFramePosition;
};
