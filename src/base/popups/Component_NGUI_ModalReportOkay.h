#pragma once
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

/// Thanks the player for a report. Those that still wait behind it go with it.
class Component_NGUI_ModalReportOkay : public Component, public IModalDialog {
public:
    static constexpr const char* k_popup = "Modal_ReportOkay";
    void InitFromDefinition(Shared<ModalDialogDefinition>) override {}
    static void Describe(Fields<Component_NGUI_ModalReportOkay>& fields);

private:
    void OnExitClicked();
};
