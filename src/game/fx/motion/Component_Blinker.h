#pragma once
#include "engine/core/Component.h"
#include "foundation/Timer.h"

/// Makes a creature blink: briefly shows its node's sprite, the eyelids, now and then.
class Component_Blinker : public Component {
public:
    static constexpr RangeF k_blinkTimeShort{0.1f, 0.2f}, k_blinkTimeMedium{3, 5},
        k_blinkTimeLong{10, 12};  // seconds in between

    void Start() override;
    void Update() override;
    /// Called repeatedly until the eyes first open.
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
