#pragma once
#include "engine/core/Component.h"
#include "foundation/Timer.h"

/// Makes a creature blink: shows its node's sprite, the eyelids, for a moment now and then.
class Component_Blinker : public Component {
public:
    static constexpr RangeF k_blinkTimeShort{0.1f, 0.2f}, k_blinkTimeMedium{3, 5},
        k_blinkTimeLong{10, 12};  // seconds between two

    void Start() override;
    void Update() override;
    /// A step towards the first opening of the eyes.
    void TryFirstUnblink();

private:
    void OpenEyes();

    Ref<Component> m_eyelids;
    Timer m_blinkDelay;
    Timer m_blinkDuration{0.2f};
    bool m_blinking = false;
    int m_updatesToFirstUnblink = 3;
    bool m_firstUnblinkHappened = false;
};
