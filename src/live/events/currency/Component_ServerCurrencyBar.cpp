#include "events/currency/Component_ServerCurrencyBar.h"

#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/ui/Ui.h"
#include "events/currency/EventCurrencyMgr.h"

void Component_ServerCurrencyBar::Describe(Fields<Component_ServerCurrencyBar>& fields) {
    fields.Inherit<CountingBar>();
    fields.Add<&Component_ServerCurrencyBar::m_progressBarHistory>();
}

int Component_ServerCurrencyBar::MaxValue() const {
    return _eventCurrency->CurrencyCaps;
}
int Component_ServerCurrencyBar::CurrencyAmount() const {
    return _eventCurrency->Amount;
}
int Component_ServerCurrencyBar::HistoryAmount() const {
    return _eventCurrency->Total;
}
std::string Component_ServerCurrencyBar::CurrencyText() const {
    return _eventCurrency->LevelName;
}

void Component_ServerCurrencyBar::Start() {
    _eventCurrency = EventCurrencyMgr::Instance().GetCurrentCurrency();
    if (_eventCurrency) return CountingBar::Start();
    SetEnabled(false);
    Destroy(Ref<Component>(this));
}

void Component_ServerCurrencyBar::ShowHit() {
    Globals::CreateUIParticles("ParticleRoot_EventCurrencyHitUI", m_iconSprite->GetNode());
}

void Component_ServerCurrencyBar::Update_Fill(bool forceUpdate) {
    CountingBar::Update_Fill(forceUpdate);
    SetValue(m_progressBarHistory, MaxValue() > 0 ? float(HistoryAmount()) / float(MaxValue()) : 0);
}
