#include "ads/Component_SimpleAds.h"

#include "core/game/GameSettings.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "loot/Currencies.h"

void Component_SimpleAds::Describe(Fields<Component_SimpleAds>& fields) {
    using T = Component_SimpleAds;
    fields.Require<&T::toggle>()
        .Add<&T::DontShowSuccessToggle>()
        .Add<&T::SilverNumber>()
        .Add<&T::CopperNumber>()
        .Handler<&T::OnToggleSkipAds>()
        .Handler<&T::OnToggleDontShow>();
}

void Component_SimpleAds::OnEnable() {
    SetChosen(toggle, GameSettings::S().SkipAdsUseCopper);
    SetChosen(DontShowSuccessToggle, GameSettings::S().DontShowSkipSuccess);
    SetText(SilverNumber, std::to_string(Currencies::GetCurrencyAmount(CurrencyID::Sliver)));
    SetText(CopperNumber, std::to_string(Currencies::GetCurrencyAmount(CurrencyID::Copper)));
}
void Component_SimpleAds::OnToggleSkipAds() {
    GameSettings::S().SkipAdsUseCopper = toggle->IsChosen();
}
void Component_SimpleAds::OnToggleDontShow() {
    GameSettings::S().DontShowSkipSuccess = DontShowSuccessToggle->IsChosen();
}
