#pragma once
#include "data/CurrencyID.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "text/IFollowsLanguage.h"

struct EventCurrency;

/// An amount on the screen, with a bar for how full its store is. The number counts towards the real amount,
/// faster when it falls, and the bar follows it.
class CountingBar : public Component, public IFollowsLanguage {
public:
    virtual int MaxValue() const = 0;
    virtual int CurrencyAmount() const = 0;
    /// Where collected things fly to.
    Ref<UiSprite> Icon() const { return m_iconSprite; }

    void OnEnable() override;
    void Start() override;
    void Update() override;
    void ShowLanguage() override { OnEnable(); }  // the thousands separator may differ
    static void Describe(Fields<CountingBar>& fields);

protected:
    virtual std::string CurrencyText() const = 0;  // identifies it for developers
    /// Shows sparks where the number changes.
    virtual void ShowHit() = 0;
    virtual void Update_Fill(bool forceUpdate);

    Ref<UiLabel> m_valueLabel;
    Ref<UiSprite> m_iconSprite;
    Ref<UiProgressBar> m_progressBar;  // none if there is no cap

private:
    int TryGetIntValueOfLabel() const;
    void ReactToMove();

    bool m_hasStarted = false;
    int m_previousMax = 0;
    float m_secondsToNextHit = 0;
};

/// For a currency of the wallet.
class Component_CurrencyBar : public CountingBar {
public:
    int MaxValue() const override;
    int CurrencyAmount() const override;
    static void Describe(Fields<Component_CurrencyBar>& fields);

private:
    std::string CurrencyText() const override { return EnumText(m_currencyType); }
    void ShowHit() override;

    CurrencyID m_currencyType{};
};
