#include "events/currency/Component_UI_EventCurrency.h"

#include "events/currency/EventCurrencyMgr.h"

Ptr<Observable<int>> Component_UI_EventCurrency::GetReactiveProperty() const {
    auto points = EventCurrencyMgr::Instance().GetCurrentCurrency();
    return points ? points->GetAmountReactiveProperty() : nullptr;
}
std::string Component_UI_EventCurrency::GetCurrencyString(bool) const {
    return "{0}/" + std::to_string(EventCurrencyMgr::Instance().GetCurrentCurrency()->CurrencyCaps);
}
