#pragma once
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

class FocalObjectView;
class UiLabel;
class UiProgressBar;
struct ZoAlarmClock;

/// Sells an alarm clock, for as long as it is on the board.
class Modal_TimedBonus : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    static void Describe(Fields<Modal_TimedBonus>& fields);

private:
    void Event_CloseButtonPressed();
    void Event_PurchaseButtonPressed();
    void Hide();

    const ZoAlarmClock* m_clock = nullptr;
    std::string m_object;
    float m_timeLeftSeconds = 0;
    Ref<UiLabel> m_header, m_level, m_body, m_time, m_buttonHeader, m_cost, m_discount;
    Ref<Node> m_discountBadge;
    Ref<UiProgressBar> m_slider;
    Ref<FocalObjectView> m_icon;
};
