#include "commerce/purchases/RestorePurchases.h"

#include "commerce/Billing.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

void RestorePurchases::Describe(Fields<RestorePurchases>& fields) {
    fields.Handler<&RestorePurchases::Event_RestorePurchasesButtonPressed>();
}

void RestorePurchases::Event_RestorePurchasesButtonPressed() {
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::Dialog_RestorePurchases_Header(),
                                                          Texts::Dialog_RestorePurchases_Body(),
                                                          Texts::Dialog_RestorePurchases_ConfirmButton());
    question->ConfirmCallback = [] {
        Billing::RestorePurchases([](bool success) {
            PopupManager::Show(
                success ? ModalGeneric1ButtonDefinition::Create(Texts::Dialog_PurchasesRestored_Header(),
                                                                Texts::Dialog_PurchasesRestored_Body())
                        : ModalGeneric1ButtonDefinition::Create(Texts::Dialog_PurchasesRestoreFailed_Header(),
                                                                Texts::Dialog_PurchasesRestoreFailed_Body()));
        });
    };
    PopupManager::Show(question);
}
