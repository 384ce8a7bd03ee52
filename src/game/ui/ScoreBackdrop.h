#pragma once
#include "engine/core/Component.h"

/// The background of a level's score; stronger if the level is about the score.
class ScoreBackdrop : public Component {
public:
    static constexpr float eventLevelAlpha = 173 / 255.f, normalAlpha = 46 / 255.f;

    void Update() override;
};
