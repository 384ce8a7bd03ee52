#include "popups/Component_PopupBtn.h"

#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiButton.h"
#include "popups/PopupManager.h"

void Component_PopupBtn::Describe(Fields<Component_PopupBtn>& fields) {
    using T = Component_PopupBtn;
    fields.Add<&T::PanelPath>().Add<&T::Persist>().Add<&T::Mode>();
}

void Component_PopupBtn::Awake() {
    if (auto button = GetComponent<UiButton>()) {
        button->Clicked.Add({this, &Component_PopupBtn::ClickWithFilter});
    } else {
        LogError("没有找到UIButton组件");
        Destroy(Ref<Component>(this));
    }
}

void Component_PopupBtn::ClickWithFilter() {
    if (filter && !filter()) return;
    if (Persist && PopupManager::GetCurrentTransition())
        PopupManager::GetCurrentDefinition()->TransientPersist = true;
    PopupManager::Show(PanelPath, Mode);
}
