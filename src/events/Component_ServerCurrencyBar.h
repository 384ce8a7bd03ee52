#pragma once
#include "engine/core/Ptr.h"
#include "loot/views/Component_CurrencyBar.h"

struct EventCurrency;

/// Of the points of an event level. A second bar behind it shows all that were ever earned.
class Component_ServerCurrencyBar : public CountingBar {
public:
    /// Of another level than the present one.
    void Init(const std::string& levelName) { _levelName = levelName; }
    int MaxValue() const override;
    int CurrencyAmount() const override;
    int HistoryAmount() const;

    /// Goes when the level has no points.
    void Start() override;
    static void Describe(Fields<Component_ServerCurrencyBar>& fields);

private:
    std::string CurrencyText() const override { return _levelName; }
    void ShowHit() override;
    void Update_Fill(bool forceUpdate) override;

    std::string _levelName;
    Ptr<const EventCurrency> _eventCurrency;
    Ref<UiProgressBar> m_progressBarHistory;
};
