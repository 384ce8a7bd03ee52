#pragma once
#include "engine/core/Ptr.h"
#include "loot/views/Component_CurrencyBar.h"

struct EventCurrency;

/// For the current event's points. A second bar behind it shows all points ever earned.
class Component_ServerCurrencyBar : public CountingBar {
public:
    int MaxValue() const override;
    int CurrencyAmount() const override;
    int HistoryAmount() const;

    /// Removes itself if there is no event.
    void Start() override;
    static void Describe(Fields<Component_ServerCurrencyBar>& fields);

private:
    std::string CurrencyText() const override;
    void ShowHit() override;
    void Update_Fill(bool forceUpdate) override;

    Ptr<const EventCurrency> _eventCurrency;
    Ref<UiProgressBar> m_progressBarHistory;
};
