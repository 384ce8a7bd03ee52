#include "popups/Component_NGUI_ModalReportOkay.h"

#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "sound/AudioManager.h"

void Component_NGUI_ModalReportOkay::Describe(Fields<Component_NGUI_ModalReportOkay>& fields) {
    fields.Handler<&Component_NGUI_ModalReportOkay::OnExitClicked>();
}
void Component_NGUI_ModalReportOkay::OnExitClicked() {
    GetComponent<Component_NGUI_UITransition>()->HideWithParams(false);
    PopupManager::RemoveFromQueue(k_popup);
    AudioManager::PlayDialogClosedSound();
}
