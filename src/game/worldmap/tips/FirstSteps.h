#pragma once
#include "engine/core/Component.h"
#include "engine/core/MathTypes.h"

/// Shows a new player what to do: while he touches nothing, a help arrow carries the picture of a thing to
/// where it belongs. In the first level this ends with the first merge, in the camp with the first dragon.
class FirstSteps : public Component {
public:
    /// Later, until the fourth level is won, it still helps where things only seem to touch, or where he has
    /// touched nothing for long.
    void Update() override;

private:
    void Point();
    void Hide();

    Ref<Node> m_arrow;  // on the board
    float m_idle = 0;   // seconds
    float m_still = 0;  // since he last touched anything
    int m_waysLeft = 0;
    bool m_hasPointed = false, m_haveSignsBounced = false;
};
