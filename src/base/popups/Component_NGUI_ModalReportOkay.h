#pragma once
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

/// Thanks the player for a report. Closes any others that are waiting behind it.
class Component_NGUI_ModalReportOkay : public Component, public IModalDialog {
public:
    static constexpr const char* k_popup = "Modal_ReportOkay";
    void InitFromDefinition(Shared<ModalDialogDefinition>) override {}
    static void Describe(Fields<Component_NGUI_ModalReportOkay>& fields);

private:
    void OnExitClicked();
};
