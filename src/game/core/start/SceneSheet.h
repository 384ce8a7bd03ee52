#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/templates/SceneLoader.h"

/// Covers a scene of the start until its picture is ready, and again before the next scene, so
/// that there is no hard cut.
class SceneSheet : public Component {
public:
    /// Once the next scene is ready, covers the current one first, if it has a sheet.
    static Task<> CoverBefore(Shared<SceneLoad> next);

    void Awake() override;
    void Update() override;

private:
    bool m_isLeaving = false;
    float m_waited = 0, m_alpha = 1;
};
