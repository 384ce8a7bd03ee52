#pragma once
#include "engine/core/Component.h"

/// Moves a widget that stands on the board as little as needed to show all of it in the window.
class Component_StaysInView : public Component {
public:
    void Awake() override { m_place = GetNode()->LocalPosition(); }
    void LateUpdate() override;

private:
    Vector3 m_place;  // where it lies when there is room
};
