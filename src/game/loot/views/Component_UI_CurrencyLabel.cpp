#include "loot/views/Component_UI_CurrencyLabel.h"

#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "text/ScriptLocalization.h"

void Component_UI_CurrencyLabel::Describe(Fields<Component_UI_CurrencyLabel>& fields) {
    using T = Component_UI_CurrencyLabel;
    fields.Require<&T::uiLabel>()
        .Add<&T::showCurrencyLabel>()
        .Add<&T::externalString>()
        .Add<&T::isLocalizeKey>();
}

void Component_UI_CurrencyLabel::Start() {
    Ptr<Observable<int>> amount = GetReactiveProperty();
    if (!amount) return;
    ShowLanguage();
    amount->Subscribe({this, &Component_UI_CurrencyLabel::OnValueChange});
}

void Component_UI_CurrencyLabel::ShowLanguage() {
    Ptr<Observable<int>> amount = GetReactiveProperty();
    if (!amount) return;
    _str = GetCurrencyString(showCurrencyLabel);
    if (!externalString.empty())
        _str = Format(isLocalizeKey
                          ? ScriptLocalization::GetAdv(externalString, "no " + externalString + " in excel")
                          : externalString,
                      _str);
    OnValueChange(amount->Get());
}

void Component_UI_CurrencyLabel::OnValueChange(int value) {
    SetText(uiLabel, Format(_str, GlobalHelpers::FormatWithCommas(value)));
}

void Component_UI_CurrencyCommon::Describe(Fields<Component_UI_CurrencyCommon>& fields) {
    fields.Inherit<Component_UI_CurrencyLabel>();
    fields.Add<&Component_UI_CurrencyCommon::currencyID>();
}
Ptr<Observable<int>> Component_UI_CurrencyCommon::GetReactiveProperty() const {
    return Currencies::GetCurrencyReactive(currencyID);
}
std::string Component_UI_CurrencyCommon::GetCurrencyString(bool showLabel) const {
    return showLabel ? ScriptLocalization::Get(Currencies::CurrencyName(currencyID)) + ":{0}" : "{0}";
}

void CurrencyUIText::Describe(Fields<CurrencyUIText>& fields) {
    using T = CurrencyUIText;
    fields.Require<&T::CurrencyText>().Add("CurrencyID", &T::m_currencyID).Add<&T::PrefixString>();
}
void CurrencyUIText::Start() {
    std::string pattern = PrefixString.empty() ? "{0}" : ScriptLocalization::Get(PrefixString);
    SetText(CurrencyText, Format(pattern, Currencies::GetCurrencyAmount(m_currencyID)));
}
