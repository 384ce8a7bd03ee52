#include "objects/behaviours/ProgressMeterParts.h"

#include "engine/core/Scene.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/Timer.h"

void Component_ProgressMeterState::SetActive(bool isActive) {
    m_isActive = isActive;
    Show(ActiveMarker, isActive);
}

void ProgressMeter_TimeDown::Update() {
    if (m_expired) return TellExpired();
    if (m_secondsLeft < 0) return Expire();
    SetText(m_label_timer, m_secondsLeft == 0 ? std::string() : Timer::GetDisplayString(m_secondsLeft));
    SetValue(m_meter, ProgressValue());
}

void ProgressMeter_TimeDown::Expire() {
    m_expired = true;
    SetValue(m_meter, 0);
    if (m_endState == TimeDownEndStateID::KillMeter) return Destroy(GetNode());
    TellExpired();
    Show(m_sprite_clock, false);
    Show(m_sprite_skull, true);
}

void ProgressMeter_TimeDown::TellExpired() {
    SetText(m_label_header, Localization::Get("Script/Expired"));
    SetText(m_label_timer, Localization::Get("Script/ContentsPerished"));
}

void Component_ProgressMeterRider::Describe(Fields<Component_ProgressMeterRider>& fields) {
    fields.Add<&Component_ProgressMeterRider::OptionalLabel_1>()
        .Add<&Component_ProgressMeterRider::OptionalLabel_2>();
}
void Component_ProgressMeterState::Describe(Fields<Component_ProgressMeterState>& fields) {
    fields.Add<&Component_ProgressMeterState::ActiveMarker>();
}
void ProgressMeter_TimeDown::Describe(Fields<ProgressMeter_TimeDown>& fields) {
    using T = ProgressMeter_TimeDown;
    fields.Add<&T::m_sprite_clock>().Add<&T::m_sprite_skull>();
    fields.Add<&T::m_label_header>().Add<&T::m_label_timer>();
    fields.Add<&T::m_meter>().Add<&T::m_endState>();
}
