#include "events/Component_ServerCurrencyBar.h"

#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "events/EventCurrencyMgr.h"
#include "level/Level.h"

void Component_ServerCurrencyBar::Describe(Fields<Component_ServerCurrencyBar>& fields) {
    using T = Component_ServerCurrencyBar;
    fields.Inherit<CountingBar>();
    fields.Add("_levelName", &T::_levelName).Add("m_progressBarHistory", &T::m_progressBarHistory);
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

void Component_ServerCurrencyBar::Start() {
    if (_levelName.empty() && Game::S().CurrentLevel) _levelName = Game::S().CurrentLevel->ID;
    _eventCurrency = EventCurrencyMgr::Instance().GetCurrency(_levelName);
    if (_eventCurrency) return CountingBar::Start();
    LogError("EventCurrency is null: " + _levelName);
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
