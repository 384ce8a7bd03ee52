#include "objects/farm/ModalSetFarm.h"

#include "engine/ui/Ui.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/farm/VezWorkManager.h"
#include "objects/farm/WorkVezSelect.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

namespace {
constexpr const char *k_nobody = "没有精灵可用!!!", *k_areaIsTaken = "每个区域同时只能有一个精灵工作!!";
}  // namespace

void ModalSetFarm::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto farm = definition.As<SetFarmDefinition>();
    if (!farm || !farm->Target) throw InvalidOperation("there is no land to work on");
    Show(item, farm->Selected.has_value());
    if (farm->Selected) item->SetVez(*farm->Selected, false);
}

void ModalSetFarm::OnWork() {
    auto farm = m_definition.As<SetFarmDefinition>();
    if (!farm || IsClosing() || !farm->Target) return;
    if (!farm->Selected) return ToastMgr::Toast(k_nobody);
    Ref<Component_Constructible> place = farm->Target->Constructible;
    if (place && !place->CanFarm()) return ToastMgr::Toast(k_areaIsTaken);
    if (!farm->CheckSelected()) return InitFromDefinition(farm);
    CloseButtonPressed();
    VezWorkManager::StartWork(farm->Target, *farm->Selected).Forget();
}

void ModalSetFarm::OnChosen() {
    auto farm = m_definition.As<SetFarmDefinition>();
    if (!farm || IsClosing() || !farm->Target) return;
    auto choice = Make<WorkVezSelectDefinition>(farm);
    choice->Monsters.empty() ? ToastMgr::Toast(k_nobody) : PopupManager::Show(choice);
}

void ModalSetFarm::Describe(Fields<ModalSetFarm>& fields) {
    using T = ModalSetFarm;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::item>().Handler<&T::OnWork>().Handler<&T::OnChosen>();
}
