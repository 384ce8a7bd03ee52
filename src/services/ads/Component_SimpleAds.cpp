#include "services/ads/Component_SimpleAds.h"

#include "core/game/GameSettings.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "loot/Currencies.h"

void Component_SimpleAds::Describe(Fields<Component_SimpleAds>& fields) {
    using T = Component_SimpleAds;
    fields.Require("toggle", &T::toggle)
        .Add("DontShowSuccessToggle", &T::DontShowSuccessToggle)
        .Add("SilverNumber", &T::SilverNumber)
        .Add("CopperNumber", &T::CopperNumber)
        .Handler("OnToggleSkipAds", &T::OnToggleSkipAds)
        .Handler("OnToggleDontShow", &T::OnToggleDontShow);
}

void Component_SimpleAds::OnEnable() {
    SetChosen(toggle, GameSettings::S().SkipAdsUseCopper);
    SetChosen(DontShowSuccessToggle, GameSettings::S().DontShowSkipSuccess);
    SetText(SilverNumber, std::to_string(Currencies::GetCurrencyAmount(CurrencyID::Sliver)));
    SetText(CopperNumber, std::to_string(Currencies::GetCurrencyAmount(CurrencyID::Copper)));
}
void Component_SimpleAds::OnToggleSkipAds() {
    GameSettings::S().SkipAdsUseCopper = toggle->IsOn();
}
void Component_SimpleAds::OnToggleDontShow() {
    GameSettings::S().DontShowSkipSuccess = DontShowSuccessToggle->IsOn();
}
