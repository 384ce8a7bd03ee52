#include "objects/behaviours/Component_ObjectLabel.h"

#include "assets/PrefabDB.h"
#include "engine/core/Scene.h"
#include "engine/drawing/TextMesh.h"
#include "engine/text/Localization.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "save/records/ObjectRecords.h"

Ref<Component_ObjectLabel> Component_ObjectLabel::Create(Ref<DrawnObject> object, std::string_view text) {
    auto label = object->AddComponent<Component_ObjectLabel>();
    if (Ptr<Template> prefab = PrefabDB::GetPrefab("FloatingTextPro_ObjectLabel1")) {
        label->m_textObject = prefab->Create(object->m_root);
        if (label->m_textObject)
            label->m_textObject->SetLocalPosition({0, object->DrawnBounds().max.y - object->Y(), -2});
    }
    label->SetLabel(text);
    return label;
}
void Component_ObjectLabel::SetLabel(std::string_view text) {
    m_text = text;
    if (auto mesh = m_textObject ? m_textObject->GetComponentInChildren<TextMesh>() : nullptr)
        mesh->SetText(text);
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
    // The label is all that tells a level's rewards in the camp.
    Shared<LootBundle> loot = GetComponent<DrawnObject>()->m_customLootBundle;
    if (loot && m_text == Localization::Get("Script/Level_OrbRewardsLable")) loot->IsLevelReward = true;
}
