#include "objects/behaviours/Component_ObjectLabel.h"

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/drawing/TextMesh.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "loot/LootBundle.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "save/records/ObjectRecords.h"

Ref<Component_ObjectLabel> Component_ObjectLabel::Create(Ref<DrawnObject> object, std::string_view text) {
    auto label = object->AddComponent<Component_ObjectLabel>();
    Ptr<Template> prefab = PrefabDB::GetPrefab("FloatingTextPro_ObjectLabel1");
    label->m_textObject = prefab ? prefab->Create(object->m_root) : nullptr;
    if (label->m_textObject) {
        constexpr float k_verticalSpacer = 0.05f, overBubble = -0.1f;
        float gap = object->PrefabName.starts_with("Loot_Orb_") ? overBubble : k_verticalSpacer;
        label->m_textObject->SetPosition({object->X(), object->DrawnBounds().max.y + gap, object->Z() - 2});
        if (object->m_localPositionAnimTarget)
            label->m_textObject->SetParent(object->m_localPositionAnimTarget);
    }
    label->SetLabel(text);
    return label;
}
void Component_ObjectLabel::SetLabel(std::string_view text) {
    m_text = text;
    ShowLanguage();
}
std::string Component_ObjectLabel::Text() const {
    std::string translation = Localization::Get(m_text);
    return translation.empty() ? m_text : translation;
}
void Component_ObjectLabel::ShowLanguage() {
    auto mesh = m_textObject ? m_textObject->GetComponentInChildren<TextMesh>(true) : nullptr;
    if (mesh)
        mesh->SetText(Text());
    else
        ReportFault("The label of an object has no text object for: " + m_text);
}
void Component_ObjectLabel::SetVisible(bool isVisible) {
    if (m_textObject) m_textObject->SetActive(isVisible);
}
void Component_ObjectLabel::Remove() {
    Destroy(m_textObject);
    Destroy(Ref<Component>(this));
}

void Component_ObjectLabel::SavePart(SaveData_DrawnObject& record) const {
    record.m_exists_objectLabelComponent = !m_text.empty();
    record.m_objectLabelComponent.m_labelText = m_text;
}
void Component_ObjectLabel::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_exists_objectLabelComponent) return;
    SetLabel(record.m_objectLabelComponent.m_labelText);
    // In the camp, only the label tells a level's rewards from other bubbles.
    Shared<LootBundle> loot = GetComponent<DrawnObject>()->m_customLootBundle;
    if (loot && Text() == Localization::Get("Script/Level_OrbRewardsLable")) loot->IsLevelReward = true;
}

// ---- Something extra beside an object ----

void Component_ObjectContainer::Awake() {
    Ref<Node> parent = GetNode()->Parent();
    Ref<DrawnObject> owner = parent ? parent->GetComponentInChildren<DrawnObject>(true) : nullptr;
    if (!owner)
        return ReportFault(
            "Component_ObjectContainer is trying to find its DrawnObject but it cannot find it. Make sure "
            "this is exactly one step below the DrawnObject in the hierarchy, or update the functionality "
            "of how we search for the DrawnObject.");
    owner->ObjContainer = this;
}
void Component_ObjectContainer::SetActive(bool isActive) {
    Show(m_object, isActive);
}
void Component_ObjectContainer::Describe(Fields<Component_ObjectContainer>& fields) {
    fields.Add<&Component_ObjectContainer::m_object>();
}
