#pragma once
#include "engine/core/Component.h"
#include "foundation/Timer.h"

class UiLabel;

/// Tells when the next chalice comes, and credits those that have come, also while the game was away.
class Component_EnergyAppointment : public Component {
public:
    void Awake() override;
    void Update() override;
    void CashIn();
    static void Describe(Fields<Component_EnergyAppointment>& fields);

private:
    void ShowCountdown();

    Ref<UiLabel> m_labelTime;
    Ref<Node> m_countdown;  // seen while there is room for another
    Timer m_secondTimer{1};
};
