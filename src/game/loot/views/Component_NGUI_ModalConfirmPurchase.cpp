#include "loot/views/Component_NGUI_ModalConfirmPurchase.h"

#include "engine/text/Localization.h"
#include "engine/ui/UiSprite.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"

void Component_NGUI_ModalConfirmPurchase::Describe(Fields<Component_NGUI_ModalConfirmPurchase>& fields) {
    using T = Component_NGUI_ModalConfirmPurchase;
    fields.Inherit<Component_NGUI_ModalDialog1ButtonPlain>();
    fields.Require<&T::m_costLabel>()
        .Require<&T::m_drawnCurrencyIcon>()
        .Require<&T::m_confirmButton>()
        .Add<&T::m_freeBadge>()
        .Handler<&T::PayButtonPressed>();
}

void Component_NGUI_ModalConfirmPurchase::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog1ButtonPlain::InitFromDefinition(definition);
    auto question = definition.As<ModalConfirmPurchaseDefinition>();
    question->WasTooDear = false;
    CurrencyID currency = question->CurrencyType;
    bool isFree = question->Cost == 0;
    bool isCheaper = question->FullPrice > question->Cost;
    std::string price = isFree ? ScriptLocalization::Script::FreeExclamation()
                               : GlobalHelpers::FormatWithCommas(question->Cost);
    if (isFree && isCheaper && m_freeBadge) price.clear();  // the badge already says it
    if (isCheaper) price = "[s]" + GlobalHelpers::FormatWithCommas(question->FullPrice) + "[/s] " + price;
    SetText(m_costLabel, price);
    Show(m_freeBadge, isFree);
    m_drawnCurrencyIcon->ShowObject(isFree && !isCheaper ? "" : Currencies::CurrencyIconPrefab(currency),
                                    false);
    SetSprite(m_confirmButton->GetComponent<UiSprite>(),
              isFree ? "interface/button_green" : "interface/button_orange");
    SetUsable(m_confirmButton, currency == CurrencyID::Premium || currency == CurrencyID::Copper ||
                                   Currencies::CanAfford(currency, question->Cost));
}

void Component_NGUI_ModalConfirmPurchase::PayButtonPressed() {
    auto question = m_definition.As<ModalConfirmPurchaseDefinition>();
    if (question->WasTooDear) return;  // tapped again while it was closing
    if (Currencies::CanAfford(question->CurrencyType, question->Cost)) return ConfirmButtonPressed();
    question->WasTooDear = true;
    CloseButtonPressed();
    if (question->CurrencyType == CurrencyID::Premium) {
        PopupManager::RemovePrevPanel();
        Currencies::ShowNotEnoughPremiumCurrency();
    } else if (question->CurrencyType == CurrencyID::Copper) {
        ToastMgr::Toast(Localization::Get("Ads/BuyAds_3"));
    }
}
