#include "ui/settings/Component_RamOptimization.h"

#include "core/services/ZoServices.h"
#include "engine/platform/App.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"
#include "save/store/IPersistencyService.h"
#include "text/ScriptLocalization.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

namespace {
bool SavesMemory() {
    return ZoServices::GetDB().GetBool(ZoServices::LowMemoryUseUnity);
}
}  // namespace

void Component_RamOptimization::Describe(Fields<Component_RamOptimization>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&Component_RamOptimization::RamToggle>();
    fields.Handler<&Component_RamOptimization::OnToggle>();
}

void Component_RamOptimization::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    SetChosen(RamToggle, SavesMemory());
}

void Component_RamOptimization::OnToggle() {
    if (RamToggle->IsChosen() == SavesMemory()) return;
    auto question =
        ModalGeneric1ButtonDefinition::Create(ScriptLocalization::Dialogs::Settings_OpenTipsButton(),
                                              ScriptLocalization::Script::Label_FirebaseLogoinTips());
    question->ConfirmCallback = [] {
        ZoServices::GetDB().SetBool(ZoServices::LowMemoryUseUnity, !SavesMemory(), true);
        App::Quit();
    };
    SetChosen(RamToggle, SavesMemory());  // until he has agreed
    PopupManager::Show(question);
}
