#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"

#include <algorithm>

#include "core/objects/Globals.h"
#include "engine/ui/UiWidget.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "ui/GuiManager.h"

void Component_NGUI_DrawnObjectIcon::Describe(Fields<Component_NGUI_DrawnObjectIcon>& fields) {
    fields.Add("m_scale", &Component_NGUI_DrawnObjectIcon::m_scale);
}

void Component_NGUI_DrawnObjectIcon::AttachDrawnObject(Ref<DrawnObject> icon, bool alignToBottom,
                                                       RenderQueueModifierID queue) {
    CleanDrawn();
    if (icon->State() != MatchStateID::Icon) {
        GuiManager::ErrorMessage(
            "Trying to Attach a DrawnObject to UI, but it isn't in the Icon state. Use "
            "DrawnObject.CreateIcon().");
        return icon->DestroyDrawnObject_UI_Icon();
    }
    m_drawnObject = icon;
    m_alignToBottom = alignToBottom;
    m_started = false;
    icon->m_root->AddComponent<UiTied>()->Tie(GetComponent<UiWidget>(),
                                              queue == RenderQueueModifierID::FRONT);
    Fit();
}

std::string Component_NGUI_DrawnObjectIcon::PrefabNameOfDrawnObject() const {
    return m_drawnObject ? m_drawnObject->PrefabName : std::string();
}
void Component_NGUI_DrawnObjectIcon::CleanDrawn() {
    if (m_drawnObject) m_drawnObject->DestroyDrawnObject_UI_Icon();
    m_drawnObject = nullptr;
}
void Component_NGUI_DrawnObjectIcon::SetIconScale(float scale) {
    m_scale = scale;
    m_started = false;
}

void Component_NGUI_DrawnObjectIcon::Update() {
    if (m_drawnObject && !m_started) Fit();
}

void Component_NGUI_DrawnObjectIcon::Fit() {
    Ref<Node> root = m_drawnObject->m_root;
    root->SetLocalScale({1, 1, 1});
    root->SetLocalPosition({});
    Vector3 size = Globals::GetTotalBounds(root, true).Size();
    if (size.x <= 0 || size.y <= 0) return;
    Bounds box = GetComponent<UiWidget>()->WorldBounds();
    float scale = std::min(box.Size().x / size.x, box.Size().y / size.y) * m_scale;
    root->SetLocalScale({scale, scale, 1});
    Bounds drawn = Globals::GetTotalBounds(root, true);
    Vector3 way = box.Center() - drawn.Center();
    if (m_alignToBottom) way.y = box.min.y - drawn.min.y;
    root->SetPosition(root->Position() + Vector3(way.x, way.y, 0));
    m_started = true;
}
