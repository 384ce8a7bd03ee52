#include "loot/ModalConfirmPurchaseDefinition.h"

#include "core/game/Game.h"
#include "engine/core/Text.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

Shared<ModalDialogDefinition> PurchasePresets::PurchasesAreOff() {
    auto notice = ModalGeneric1ButtonDefinition::Create(Texts::Dialog_PurchaseFail_NoPurchaseMode_Title(),
                                                        Texts::Dialog_PurchaseFail_NoPurchaseMode_Body());
    // Its "Okay" must not count as consent to the purchase being asked about.
    notice->ConfirmCallback = {notice.Get(), [self = notice.Get()] { self->Result = false; }};
    return notice;
}

Shared<ModalDialogDefinition> PurchasePresets::PurchaseConfirmation(
    Shared<ModalConfirmPurchaseDefinition> question) {
    if (question->CurrencyType != CurrencyID::Premium || question->Cost <= 0 || Game::CanMakePurchase())
        return question;
    return PurchasesAreOff();
}

Shared<ModalDialogDefinition> PurchasePresets::StarterPackPurchaseConfirmation(
    Shared<ModalConfirmStarterPackDefinition> question) {
    if (Game::CanMakePurchase()) return question;
    return PurchasesAreOff();
}

Task<PurchasePresets::Answer> PurchasePresets::AskForGems(Ptr<const MatchObjectDefinition> kind, int cost) {
    return AskForGems(Replaced(Texts::Dialog_ConfirmPurchase_Body(), "{NAME}", kind->Name()), cost,
                      kind->PrefabName);
}

Task<PurchasePresets::Answer> PurchasePresets::AskForGems(std::string body, int cost, std::string picture) {
    if (!Currencies::CanAfford(CurrencyID::Premium, cost)) {
        Currencies::ShowNotEnoughPremiumCurrency(true);
        co_return Answer::TooDear;
    }
    auto question = Make<ModalConfirmPurchaseDefinition>(Texts::Dialog_ConfirmPurchase_Header(),
                                                         std::move(body), CurrencyID::Premium, cost);
    question->FocalObject = picture;
    question->ShowRaysForFocalObject = !picture.empty();
    co_return co_await PopupManager::ShowAsync(PurchaseConfirmation(question)) ? Answer::Yes : Answer::No;
}
