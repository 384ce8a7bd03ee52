#pragma once
#include <string>

#include "data/CurrencyID.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/ui/UiLabel.h"
#include "text/IFollowsLanguage.h"

/// A label that follows an amount. If there is none to follow, it stays unchanged.
class Component_UI_CurrencyLabel : public Component, public IFollowsLanguage {
public:
    void Start() override;
    void OnValueChange(int value);
    void ShowLanguage() override;
    static void Describe(Fields<Component_UI_CurrencyLabel>& fields);

protected:
    virtual Ptr<Observable<int>> GetReactiveProperty() const = 0;
    /// A pattern with a placeholder for the number, and the currency's name on request.
    virtual std::string GetCurrencyString(bool showLabel) const = 0;

private:
    Ref<UiLabel> uiLabel;
    bool showCurrencyLabel = false;
    std::string externalString;  // the surrounding text, or its term
    bool isLocalizeKey = false;
    std::string _str;
};

/// For steam, bubble or storage points.
class Component_UI_CurrencyCommon : public Component_UI_CurrencyLabel {
public:
    static void Describe(Fields<Component_UI_CurrencyCommon>& fields);

protected:
    Ptr<Observable<int>> GetReactiveProperty() const override;
    std::string GetCurrencyString(bool showLabel) const override;

private:
    CurrencyID currencyID{};
};

/// Shows the player's amount of a currency when its screen opens.
class CurrencyUIText : public Component {
public:
    void Start() override;
    static void Describe(Fields<CurrencyUIText>& fields);

private:
    Ref<UiLabel> CurrencyText;
    CurrencyID m_currencyID{};
    std::string PrefixString;  // a term with a placeholder for the number
};
