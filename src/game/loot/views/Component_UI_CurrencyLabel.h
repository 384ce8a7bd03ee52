#pragma once
#include <string>

#include "data/CurrencyID.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/ui/UiLabel.h"
#include "text/IFollowsLanguage.h"

/// A label that follows an amount. What has none to follow leaves it as it is.
class Component_UI_CurrencyLabel : public Component, public IFollowsLanguage {
public:
    void Start() override;
    void OnValueChange(int value);
    void ShowLanguage() override;
    static void Describe(Fields<Component_UI_CurrencyLabel>& fields);

protected:
    virtual Ptr<Observable<int>> GetReactiveProperty() const = 0;
    /// A pattern with a place for the number, and the currency's name on request.
    virtual std::string GetCurrencyString(bool showLabel) const = 0;

private:
    Ref<UiLabel> uiLabel;
    bool showCurrencyLabel = false;
    std::string externalString;  // a text around it, or its term
    bool isLocalizeKey = false;
    std::string _str;
};

/// Of steam, bubble or storage points.
class Component_UI_CurrencyCommon : public Component_UI_CurrencyLabel {
public:
    static void Describe(Fields<Component_UI_CurrencyCommon>& fields);

protected:
    Ptr<Observable<int>> GetReactiveProperty() const override;
    std::string GetCurrencyString(bool showLabel) const override;

private:
    CurrencyID currencyID{};
};

/// Shows what the player has of a currency when its screen opens.
class CurrencyUIText : public Component {
public:
    void Start() override;
    static void Describe(Fields<CurrencyUIText>& fields);

private:
    Ref<UiLabel> CurrencyText;
    CurrencyID m_currencyID{};
    std::string PrefixString;  // a term with a place for the number
};
