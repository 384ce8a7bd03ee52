#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/templates/SceneLoader.h"

/// Lies over a scene of the start until its picture is there, and comes back before the next scene, so that
/// they don't follow each other with a cut.
class SceneSheet : public Component {
public:
    /// Once the next scene can begin, the present one is covered first, if it has a sheet.
    static Task<> CoverBefore(Shared<SceneLoad> next);

    void Awake() override;
    void Update() override;

private:
    bool m_isLeaving = false;
    float m_waited = 0, m_alpha = 1;
};
