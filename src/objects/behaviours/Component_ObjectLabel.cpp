#include "objects/behaviours/Component_ObjectLabel.h"

#include "assets/PrefabDB.h"
#include "engine/core/Scene.h"
#include "engine/drawing/TextMesh.h"
#include "objects/merge/DrawnObject.h"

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
