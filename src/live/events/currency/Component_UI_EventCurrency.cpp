#include "events/currency/Component_UI_EventCurrency.h"

#include "events/currency/EventCurrencyMgr.h"
#include "foundation/GlobalHelpers.h"

Ptr<Observable<int>> Component_UI_EventCurrency::GetReactiveProperty() const {
    auto points = EventCurrencyMgr::Instance().GetCurrentCurrency();
    return points ? points->GetAmountReactiveProperty() : nullptr;
}
std::string Component_UI_EventCurrency::GetCurrencyString(bool) const {
    return "{0}/" +
           GlobalHelpers::FormatWithCommas(EventCurrencyMgr::Instance().GetCurrentCurrency()->CurrencyCaps);
}
