#pragma once
#include "engine/core/Component.h"

/// Behind the score of a level; stronger where the score is what the player is there for.
class ScoreBackdrop : public Component {
public:
    static constexpr float eventLevelAlpha = 173 / 255.f, normalAlpha = 46 / 255.f;

    void Update() override;
};
