#include "services/policy/GDPRDialogController.h"

#include "engine/core/Errors.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "services/policy/GDPRClientService.h"

void GDPRDialogController::Describe(Fields<GDPRDialogController>& fields) {
    using T = GDPRDialogController;
    fields.Add<&T::loadingIndicator>();
    fields.Add<&T::noticeDialog>().Add<&T::consentDialog>();
    fields.Add<&T::privacySettingsDialog>();
    fields.Add<&T::showMyDataDialog>().Add<&T::confirmationDialog>();
    fields.Add<&T::successDialog>().Add<&T::deleteMyDataDialog>();
    fields.Add<&T::deleteMyDataConfirmationDialog>();
    fields.Add<&T::deletedDataDialog>().Add<&T::errorDialog>();
    fields.Add<&T::googleUMPConsentDialog>();
}

Ref<GDPRDialogController> GDPR_DUMMY::Load() {
    Ref<Node> dialogs = AddChild(GetNode()->Parent(), FindTemplate("GDPRCanvas_Legacy"));
    Destroy(GetNode());
    return dialogs->GetComponent<GDPRDialogController>();
}

void GDPRDialogController::LoadDialogs() {
    if (std::exchange(m_isInitialised, true)) return;
    m_screens = GetComponentInChildren<GDPR_DUMMY>(true)->Load();
    for (const EnumInfo::Value& type : EnumInfoOf(DialogType()).Values())
        if (Ref<Node> dialog = DialogOf(DialogType(type.value)))
            dialog->GetComponent<IGDPRControllerAware>()->SetGDPRDialogController(this);
}

Ref<Node> GDPRDialogController::DialogOf(DialogType type) {
    LoadDialogs();
    switch (type) {
        case DialogType::Notice: return m_screens->noticeDialog;
        case DialogType::Consent: return m_screens->consentDialog;
        case DialogType::PrivacySettings: return m_screens->privacySettingsDialog;
        case DialogType::ShowMyData: return m_screens->showMyDataDialog;
        case DialogType::Confirmation: return m_screens->confirmationDialog;
        case DialogType::Success: return m_screens->successDialog;
        case DialogType::DeleteMyData: return m_screens->deleteMyDataDialog;
        case DialogType::DeleteMyDataConfirmation: return m_screens->deleteMyDataConfirmationDialog;
        case DialogType::DeletedData: return m_screens->deletedDataDialog;
        case DialogType::Error: return m_screens->errorDialog;
        case DialogType::GoogleUMPConsent: return m_screens->googleUMPConsentDialog;
        default: return nullptr;
    }
}

void GDPRDialogController::ShowDialog(DialogType type, DialogOptions options, Callback<void()> onLoad) {
    if (type == m_current.type) return;
    Show(DialogOf(m_current.type), false);
    m_current = {type, options, onLoad, {}};
    Ref<Node> dialog = DialogOf(type);
    if (!dialog || !dialog->GetComponent<IGDPRControllerAware>()->RequestShow(options)) return;
    Show(GetNode(), true);
    onLoad();
    OnShow(type);
}

void GDPRDialogController::HideDialog(bool closed) {
    if (m_current.type == DialogType::None) return;
    Ref<Node> dialog = DialogOf(m_current.type);
    if (dialog && !dialog->GetComponent<IGDPRControllerAware>()->RequestHide()) return;
    OnHide(m_current.type, closed);
    if (!IsLoading()) Show(GetNode(), false);
    m_current = {};
    Dequeue();
}

void GDPRDialogController::ShowLoading() {
    LoadDialogs();
    Show(GetNode(), true);
    Show(m_screens->loadingIndicator, true);
}

void GDPRDialogController::HideLoading() {
    if (!IsLoading()) return;
    Show(m_screens->loadingIndicator, false);
    if (m_current.type == DialogType::None) Show(GetNode(), false);
}

GDPRDialogController::DialogQueue& GDPRDialogController::BuildQueue() {
    return m_queue ? *m_queue : m_queue.emplace();
}

GDPRDialogController::DialogType GDPRDialogController::Dequeue() {
    if (!m_queue) return DialogType::None;
    if (m_queue->m_entries.empty()) {
        OnQueueCompleted();
        return DialogType::None;
    }
    QueueStack next = std::move(m_queue->m_entries.front());
    m_queue->m_entries.pop_front();
    if (next.insteadOfDialog)
        next.insteadOfDialog(*this);
    else
        ShowDialog(next.type, next.options, next.onLoad);
    return next.type;
}

void GDPRDialogController::SetClientService(Ref<GDPRClientService> clientService) {
    if (!clientService) throw InvalidOperation("a service is missing: clientService");
    m_clientService = clientService;
}
