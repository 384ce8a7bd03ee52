#pragma once
#include "engine/core/Component.h"
#include "foundation/Timer.h"

class UiLabel;

/// Shows when the next chalice comes, and credits all that are due, even from while the game was away.
class Component_EnergyAppointment : public Component {
public:
    void Awake() override;
    void Update() override;
    void CashIn();
    static void Describe(Fields<Component_EnergyAppointment>& fields);

private:
    void ShowCountdown();

    Ref<UiLabel> m_labelTime;
    Ref<Node> m_countdown;  // shown while there is room for another one
    Timer m_secondTimer{1};
};
