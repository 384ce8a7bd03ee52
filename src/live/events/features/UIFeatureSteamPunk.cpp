#include "events/features/UIFeatureSteamPunk.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "events/currency/EventCurrencyMgr.h"
#include "loot/Currencies.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

void UIFeatureSteamPunk::Describe(Fields<UIFeatureSteamPunk>& fields) {
    fields.Add("ActivationInfo", &UIFeatureSteamPunk::m_activationInfo);
    fields.Add("Count", &UIFeatureSteamPunk::m_count);
    fields.Handler<&UIFeatureSteamPunk::ShowOverview>();
}

void UIFeatureSteamPunk::Init(const ZoEventCustomData& event, const LevelData&) {
    m_config = event.SteamPunkConfig;
    if (!m_config) LogError("EventsteamPuinkConfig is null");
}

void UIFeatureSteamPunk::Start() {
    auto points = m_config ? EventCurrencyMgr::Instance().GetCurrentCurrency() : nullptr;
    if (points) points->GetChargeReactiveProperty()->Subscribe({this, &UIFeatureSteamPunk::ShowChargers});
}

void UIFeatureSteamPunk::ShowChargers(int count) {
    if (!m_config) return;
    m_chargers = count;
    SetText(m_activationInfo,
            Format(ScriptLocalization::Script::EventChargerActivationInfo(), count, m_config->MaxChargerCnt));
    SetText(m_count, Format("{0}/{1}", count, m_config->MaxChargerCnt));
}

void UIFeatureSteamPunk::ShowOverview() {
    if (m_config) PopupManager::Show("ModalDialog_LiveEvent Steampunk 1");
}

void Component_NGUI_SteamPunk::Describe(Fields<Component_NGUI_SteamPunk>& fields) {
    using T = Component_NGUI_SteamPunk;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add("Steam", &T::m_steam).Add("Orbs", &T::m_orbs).Add("EggStorage", &T::m_eggStorage);
    fields.Add("Chargers", &T::m_chargers);
}

void Component_NGUI_SteamPunk::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto show = [](const Ref<UiLabel>& label, CurrencyID currency) {
        SetText(label, std::to_string(Currencies::GetCurrencyAmount(currency)));
    };
    show(m_steam, CurrencyID::Steam);
    show(m_orbs, CurrencyID::Orbs);
    show(m_eggStorage, CurrencyID::EggStorage);
    auto feature = UI_FeatureController::Find<UIFeatureSteamPunk>(UIFeatureSteamPunk::k_name);
    auto points = EventCurrencyMgr::Instance().GetCurrentCurrency();
    if (feature && feature->GetConfig() && points)
        SetText(m_chargers, Format("{0}/{1}", points->ChargerCnt, feature->GetConfig()->MaxChargerCnt));
}
