#pragma once
#include "engine/core/Component.h"

/// Covers a level until its board stands with all its pictures, then fades away.
class LevelCurtain : public Component {
public:
    void Update() override;

private:
    bool IsAllDrawn() const;

    float m_waited = 0, m_alpha = 1;
};
