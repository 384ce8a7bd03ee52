#include "loot/views/Component_EnergyAppointment.h"

#include "core/game/Game.h"
#include "engine/core/Time.h"
#include "engine/platform/App.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "loot/Currencies.h"

void Component_EnergyAppointment::Describe(Fields<Component_EnergyAppointment>& fields) {
    using T = Component_EnergyAppointment;
    fields.Require<&T::m_labelTime>().Add<&T::m_countdown>();
}

void Component_EnergyAppointment::Awake() {
    App::Paused().Add({this, [this](bool isPaused) {
                           if (!isPaused) CashIn();
                       }});
    if (Game::IsLoaded()) CashIn();  // otherwise the first update does
}

void Component_EnergyAppointment::Update() {
    if (!Game::IsLoaded()) return;
    m_secondTimer.Update(Time::Delta());
    if (m_secondTimer.Going()) return;
    m_secondTimer.Reset();
    const std::optional<TimeStamp>& next = Currencies::S().s_nextEnergyTime;
    if (!next || next->Done())
        CashIn();
    else
        ShowCountdown();
}

void Component_EnergyAppointment::CashIn() {
    Currencies::UpdateEnergyFromAppointment();
    ShowCountdown();
}

void Component_EnergyAppointment::ShowCountdown() {
    Show(m_countdown, !Currencies::IsFull(CurrencyID::Energy));
    SetText(m_labelTime, Currencies::S().s_nextEnergyTime->GetDisplayStringOfCountdown(1));
}
