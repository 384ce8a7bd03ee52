#pragma once
#include "engine/core/Component.h"

/// Keeps its size on the screen while the camera zooms.
class Component_MaintainScale : public Component {
public:
    void Start() override { m_originalScale = GetNode()->LocalScale(); }
    void LateUpdate() override;
    void SetNewScale(Vector3 newScale) { m_originalScale = newScale; }

private:
    Vector3 m_originalScale;  // at the camera's initial zoom
};
