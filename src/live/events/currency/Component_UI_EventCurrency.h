#pragma once
#include "loot/views/Component_UI_CurrencyLabel.h"

/// The current event's points, and their limit.
class Component_UI_EventCurrency : public Component_UI_CurrencyLabel {
protected:
    Ptr<Observable<int>> GetReactiveProperty() const override;
    std::string GetCurrencyString(bool showLabel) const override;
};
