#include "loot/PriceButton.h"

#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "foundation/GlobalHelpers.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

void PriceButton::Show(const Ref<UiLabel>& amount, int price, bool canPay) {
    SetText(amount, GlobalHelpers::FormatWithCommas(price));
    if (Ref<UiButton> button = amount ? amount->GetComponentInParent<UiButton>() : nullptr)
        SetSprite(button->GetComponent<UiSprite>(),
                  canPay ? "interface/button_orange" : "interface/button_grey");
}
void PriceButton::Show(const Ref<UiLabel>& amount, CurrencyID currency, int price) {
    Show(amount, price, CanPay(currency, price));
    if (amount && currency == CurrencyID::NONE)  // points have no picture
        SetText(amount, amount->Text() + "\u00a0" + Localization::Get("Misc/CostScore"));
}

bool PriceButton::CanPay(CurrencyID currency, int price) {
    if (currency != CurrencyID::NONE) return Currencies::CanAfford(currency, price);
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->Points >= price;
}
void PriceButton::TellTooDear(CurrencyID currency) {
    if (currency == CurrencyID::Premium && !Game::CanMakePurchase())
        return Currencies::ShowNotEnoughPremiumCurrency();  // this says that gems are locked
    ToastMgr::Toast(Localization::Get("Script/ResourceNotEnough"));
}

void PriceButton::AskToPay(CurrencyID currency, int price, const char* nameTerm, Callback<void()> onYes) {
    if (!CanPay(currency, price)) return TellTooDear(currency);
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(
        Format(Localization::Get("Script/MapOpeningAdsCostTip"), GlobalHelpers::FormatWithCommas(price),
               Localization::Get(nameTerm)));
    question->ConfirmCallback = std::move(onYes);
    PopupManager::Show(question);
}
