#pragma once
#include "engine/core/Component.h"
#include "engine/core/MathTypes.h"

/// Shows new players what to do: while they touch nothing, a help arrow carries a thing's picture to where it
/// belongs. In the first level this ends with the first merge, in the camp with the first dragon.
class FirstSteps : public Component {
public:
    /// Later, until the fourth level is won, it still helps if things only seem to touch, or if the player
    /// has been idle for long.
    void Update() override;

private:
    void Point();
    void Hide();

    Ref<Node> m_arrow;  // on the board
    float m_idle = 0;   // seconds
    float m_still = 0;  // since the last touch
    int m_waysLeft = 0;
    bool m_hasPointed = false, m_haveSignsBounced = false;
};
