#include "commerce/ModalConfirmPurchaseDefinition.h"

#include "core/game/Game.h"
#include "text/ScriptLocalization.h"

namespace {
Shared<ModalDialogDefinition> PurchasesAreOff() {
    auto notice = ModalGeneric1ButtonDefinition::Create(
        ScriptLocalization::Script::Dialog_PurchaseFail_NoPurchaseMode_Title(),
        ScriptLocalization::Script::Dialog_PurchaseFail_NoPurchaseMode_Body());
    // Its "Okay" must not count as consent to the purchase that somebody awaits.
    notice->ConfirmCallback = {notice.Get(), [self = notice.Get()] { self->Result = false; }};
    return notice;
}
}  // namespace

Shared<ModalDialogDefinition> PurchasePresets::PurchaseConfirmation(
    Shared<ModalConfirmPurchaseDefinition> question) {
    if (question->CurrencyType != CurrencyID::Premium || Game::CanMakePurchase()) return question;
    return PurchasesAreOff();
}

Shared<ModalDialogDefinition> PurchasePresets::StarterPackPurchaseConfirmation(
    Shared<ModalConfirmStarterPackDefinition> question) {
    if (Game::CanMakePurchase()) return question;
    return PurchasesAreOff();
}
