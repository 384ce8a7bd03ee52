#include "devtools/TemplateAids.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "objects/merge/DrawnObject.h"

void DebugAutoTapper::Start() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (m_drawnObject) return;
    ReportFault(
        "The DebugAutoTapper needs to be added to an object that has a DrawnObject component, since it calls "
        "into the Tap() method on it.");
    Destroy(Ref<Component>(this));
}
void DebugAutoTapper::Update() {
    if (On && m_drawnObject) m_drawnObject->Tapped();
}

void EditorComponentDisabler::Start() {
    if (m_componentsToDisable.empty()) ReportFault("EditorComponentDisabler had no component to disable.");
    for (const Ref<Component>& component : GetNode()->GetComponents<Component>())
        if (std::ranges::count(m_componentsToDisable, component->GetType().name) > 0) Destroy(component);
    Destroy(Ref<Component>(this));
}

void UIDebugChooseProfile::Awake() {
    GetNode()->SetActive(false);
}
