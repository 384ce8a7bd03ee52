#pragma once
#include "loot/views/Component_UI_CurrencyLabel.h"

/// The points of the present event, and how many of them fit.
class Component_UI_EventCurrency : public Component_UI_CurrencyLabel {
protected:
    Ptr<Observable<int>> GetReactiveProperty() const override;
    std::string GetCurrencyString(bool showLabel) const override;
};
