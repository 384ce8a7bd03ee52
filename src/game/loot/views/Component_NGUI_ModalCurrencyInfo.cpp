#include "loot/views/Component_NGUI_ModalCurrencyInfo.h"

#include "ads/ReRir.h"
#include "core/game/GameSettings.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiToggle.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"

void Component_NGUI_ModalCurrencyInfo::Describe(Fields<Component_NGUI_ModalCurrencyInfo>& fields) {
    using T = Component_NGUI_ModalCurrencyInfo;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&T::m_currencyType>().Require<&T::Label_CurrentAmount>().Require<&T::Slider_CurrencyBar>();
}

void Component_NGUI_ModalCurrencyInfo::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    int amount = Currencies::GetCurrencyAmount(m_currencyType),
        cap = Currencies::S().CurrencyCaps.Get(m_currencyType);
    if (m_currencyType != CurrencyID::Emblems) ReRir::ShowInsertAds(5);
    bool hasCap = !Currencies::IsServerCurrency(m_currencyType);
    Show(Slider_CurrencyBar, hasCap);
    SetText(Label_CurrentAmount, GlobalHelpers::FormatWithCommas(amount) +
                                     (hasCap ? " / " + GlobalHelpers::FormatWithCommas(cap) : ""));
    SetValue(Slider_CurrencyBar, cap > 0 ? float(amount) / float(cap) : 0);
}

void Component_NGUI_ModalEnergyInfo::Describe(Fields<Component_NGUI_ModalEnergyInfo>& fields) {
    using T = Component_NGUI_ModalEnergyInfo;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::EnergyCount>().Require<&T::EnergyCountdown>().Require<&T::ButtonRefill>();
    fields.Add<&T::m_choice>().Add<&T::ToggleMax>().Add<&T::ToggleSeven>();
    fields.Add<&T::m_labelMax>().Add<&T::m_labelSeven>();
    fields.Handler<&T::OkayButtonPressed>()
        .Handler<&T::RefillButtonPressed>()
        .Handler<&T::ToggleMaxChanged>();
}

void Component_NGUI_ModalEnergyInfo::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    SetChosen(ToggleMax, GameSettings::S().FillAllEnergy);
    SetChosen(ToggleSeven, !GameSettings::S().FillAllEnergy);
    SetText(m_labelMax, std::to_string(Currencies::GetCurrencyCap(CurrencyID::Energy)));
    SetText(m_labelSeven, std::to_string(Currencies::S().CurrencyCaps.Get(CurrencyID::Energy)));
    Show(m_choice, Currencies::S().EnergyAdditional > 0);
    ReRir::ShowInsertAds(4);
    Update();
}

void Component_NGUI_ModalEnergyInfo::Update() {
    namespace Texts = ScriptLocalization::Script;
    SetText(EnergyCount, std::to_string(Currencies::GetCurrencyAmount(CurrencyID::Energy)));
    const std::optional<TimeStamp>& next = Currencies::S().s_nextEnergyTime;
    bool isFull = Currencies::IsFull(CurrencyID::Energy) || !next;
    SetText(EnergyCountdown, isFull ? Texts::Dialog_Energy_Full() : next->GetDisplayStringOfCountdown(2));
    SetUsable(ButtonRefill, Currencies::CanRefillEnergy());
}

void Component_NGUI_ModalEnergyInfo::OkayButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("EnergyInfo", "Okay");
    CloseButtonPressed();
}
void Component_NGUI_ModalEnergyInfo::RefillButtonPressed() {
    ZoAnalyticsHelper::SendUIEvent("EnergyInfo", "Refill");
    CloseButtonPressed();
    Currencies::ShowRefillEnergyDialog();
}

void Component_NGUI_ModalEnergyInfo::ToggleMaxChanged(bool isOn) {
    GameSettings::S().FillAllEnergy = isOn;
}
