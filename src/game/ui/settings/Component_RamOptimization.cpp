#include "ui/settings/Component_RamOptimization.h"

#include "core/services/ZoServices.h"
#include "engine/platform/App.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/store/IPersistencyService.h"
#include "text/ScriptLocalization.h"

namespace {
Task<> AskToRestart() {
    auto question =
        ModalGeneric1ButtonDefinition::CreatePlain(ScriptLocalization::Script::Label_FirebaseLogoinTips());
    if (!co_await PopupManager::ShowAsync(question)) co_return;
    ZoServices::GetDB().SetBool(ZoServices::LowMemoryUseUnity, !Component_RamOptimization::IsOn(), true);
    App::Quit();
}
}  // namespace

void Component_RamOptimization::Describe(Fields<Component_RamOptimization>& fields) {
    using T = Component_RamOptimization;
    fields.Require<&T::RamToggle>().Handler<&T::OnClickInfo>().Handler<&T::OnToggle>();
}
bool Component_RamOptimization::IsOn() {
    return ZoServices::GetDB().GetBool(ZoServices::LowMemoryUseUnity, false);
}
/// Also runs after the question, which may have been cancelled.
void Component_RamOptimization::OnEnable() {
    SetChosen(RamToggle, IsOn());
}
void Component_RamOptimization::OnClickInfo() {
    PopupManager::Show("ModalDialogRamOptimizationInfo");
}
void Component_RamOptimization::OnToggle() {
    AskToRestart().Forget();
}
