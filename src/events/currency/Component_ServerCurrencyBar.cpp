#include "events/currency/Component_ServerCurrencyBar.h"

#include "core/objects/Globals.h"
#include "data/ConfigMgr.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/live/ZoEventManager.h"
#include "features/QuickEggOrder.h"
#include "level/LevelData.h"

void Component_ServerCurrencyBar::Describe(Fields<Component_ServerCurrencyBar>& fields) {
    fields.Inherit<CountingBar>();
    fields.Add("m_progressBarHistory", &Component_ServerCurrencyBar::m_progressBarHistory);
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
    EventCurrencyMgr& manager = EventCurrencyMgr::Instance();
    manager.currentEvent = ZoEventManager::S().eventDefinition;
    _eventCurrency = manager.GetCurrentCurrency();
    if (!_eventCurrency) {
        LogError("EventCurrency is null");
        SetEnabled(false);
        return Destroy(Ref<Component>(this));
    }
    if (const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(_eventCurrency->LevelName))
        manager.ReSendCurrency2Server(level->GetEventCurrencyOrders());
    CountingBar::Start();
}

void Component_ServerCurrencyBar::ShowHit() {
    Globals::CreateUIParticles("ParticleRoot_EventCurrencyHitUI", m_iconSprite->GetNode());
}

void Component_ServerCurrencyBar::Update_Fill(bool forceUpdate) {
    CountingBar::Update_Fill(forceUpdate);
    SetValue(m_progressBarHistory, MaxValue() > 0 ? float(HistoryAmount()) / float(MaxValue()) : 0);
}
