#include "commerce/offers/Modal_TimedBonus.h"

#include "commerce/Billing.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/Timer.h"
#include "level/AlarmClocks.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "ui/ModalDialogPlain.h"

void Modal_TimedBonus::Describe(Fields<Modal_TimedBonus>& fields) {
    using T = Modal_TimedBonus;
    fields.Require("Header", &T::m_header).Require("Body", &T::m_body).Require("Time", &T::m_time);
    fields.Add("ButtonHeader", &T::m_buttonHeader).Add("Cost", &T::m_cost).Add("Discount", &T::m_discount);
    fields.Add("Level", &T::m_level)
        .Add("DiscountBadge", &T::m_discountBadge)
        .Add("Slider", &T::m_slider)
        .Add("Icon", &T::m_icon);
    fields.Handler<&T::Event_CloseButtonPressed>().Handler<&T::Event_PurchaseButtonPressed>();
}

void Modal_TimedBonus::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    auto offer = definition.As<TimedBonusDefinition>();
    m_clock = offer ? offer->Clock : nullptr;
    if (!m_clock) return;
    m_object = offer->Object;
    m_timeLeftSeconds = offer->SecondsLeft;
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(ZoAlarmClockManager::k_bonus);
    SetText(m_header, kind ? kind->Name() : "");
    SetText(m_level, kind ? kind->GetVisibleLevelText() : "");
    int reduction = m_clock->sleepReduction + ZoAlarmClockManager::GetSleepReduction();
    SetText(m_body, Replaced(Localization::Get("Dialogs/TimedBonus_Alarm_Offer_Body"), "{SLEEPBONUS}",
                             std::to_string(reduction)));
    SetText(m_buttonHeader, Localization::Get("Dialogs/TimedBonus_Alarm_Offer_ButtonLabel"));
    SetText(m_cost, Billing::LocalizedCost(m_clock->id));
    SetText(m_discount, "-" + std::to_string(m_clock->discount) + "%");
    Show(m_discountBadge, m_clock->discount > 0);
    if (m_icon) m_icon->ShowObject(ZoAlarmClockManager::k_bought, true);
}

void Modal_TimedBonus::Update() {
    if (!m_clock) return;
    m_timeLeftSeconds -= Time::Delta();
    if (m_timeLeftSeconds < 0) return Hide();
    SetText(m_time, Timer::GetDisplayString(m_timeLeftSeconds));
    SetValue(m_slider, m_timeLeftSeconds / float(m_clock->timeout));
}
void Modal_TimedBonus::Hide() {
    m_clock = nullptr;
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
void Modal_TimedBonus::Event_CloseButtonPressed() {
    if (m_clock) ZoAnalyticsHelper::SendAlarmFunnelEvent("close", m_clock->id, m_object);
    Hide();
}
void Modal_TimedBonus::Event_PurchaseButtonPressed() {
    if (!m_clock) return;
    std::string id = m_clock->id;
    ZoAnalyticsHelper::SendAlarmFunnelEvent("buyClick", id, m_object);
    Hide();
    Billing::TryMakePurchase(id);
}
