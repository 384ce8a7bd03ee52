#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "engine/core/Scene.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/picking/Collider.h"
#include "engine/ui/UiWidget.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/GuiManager.h"

void Component_NGUI_DrawnObjectIcon::Describe(Fields<Component_NGUI_DrawnObjectIcon>& fields) {
    using T = Component_NGUI_DrawnObjectIcon;
    fields.Add<&T::m_scale>().Add<&T::m_useObjHelperPoint>();
    fields.Add<&T::m_useObjUIColliderSize>().Add<&T::m_alignUIColliderBottom>();
    fields.Add<&T::m_drawInFrontOf>();
}

void Component_NGUI_DrawnObjectIcon::AttachDrawnObject(Ref<DrawnObject> icon, bool alignToBottom,
                                                       RenderQueueModifierID queue) {
    CleanDrawn();
    if (icon->State() != MatchStateID::Icon) {
        ReportFault(
            "Trying to Attach a DrawnObject to UI, but it isn't in the Icon state. Use "
            "DrawnObject.CreateIcon().");
        return icon->DestroyDrawnObject_UI_Icon();
    }
    m_drawnObject = icon;
    m_alignToBottom = alignToBottom;
    m_started = false;
    m_particleScale = 1;
    icon->m_root->AddComponent<UiTied>()->Tie(m_drawInFrontOf ? m_drawInFrontOf : GetComponent<UiWidget>(),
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
void Component_NGUI_DrawnObjectIcon::Punch() {
    if (m_drawnObject && m_started) ObjectAnim::PlayNewUIIconObjectAppear(m_drawnObject);
}

void Component_NGUI_DrawnObjectIcon::Update() {
    if (!m_drawnObject || m_started) return;
    Vector3 room = GetComponent<UiWidget>()->WorldBounds().Size();
    if (room.x <= 0 || room.y <= 0) return;  // the widget hasn't unfolded yet
    Fit();
    if (!m_started)
        ReportFault("Trying to initialize a DrawnObject Icon using a width of 0! That's bad. Object: " +
                    m_drawnObject->GetNode()->Name());
}

void Component_NGUI_DrawnObjectIcon::Fit() {
    Ref<Node> root = m_drawnObject->m_root;
    root->SetLocalScale({1, 1, 1});
    root->SetLocalPosition({});
    auto [align, useHelperPoint, useCollider, isFrameWide, fix] = GetPlace();
    auto frame =
        useCollider ? m_drawnObject->GetComponentInChildren<Component_UIColliderBounds>(true) : nullptr;
    auto measure = [&] {
        return frame && frame->UICollider ? frame->UICollider->WorldBounds()
                                          : Globals::GetTotalBounds(root, true);
    };
    Vector3 size = measure().Size();
    if (size.x <= 0 || size.y <= 0) return;
    Bounds box = GetComponent<UiWidget>()->WorldBounds();
    float scale = box.Size().x / size.x;
    if (!frame || !isFrameWide) scale = std::min(scale, box.Size().y / size.y);
    scale *= m_scale * (fix ? fix->FixScale : 1);
    root->SetLocalScale({scale, scale, 1});
    ScaleParticles(scale);
    Bounds drawn = measure();
    Vector3 way = box.Center() - drawn.Center();
    auto end = [&](const Ref<Node>& mark, float ofDrawing) {
        return useHelperPoint && mark ? mark->Position().y : ofDrawing;
    };
    if (align == DrawnObjectAlign::Bottom) way.y = box.min.y - end(m_drawnObject->m_bottom, drawn.min.y);
    if (align == DrawnObjectAlign::Top) way.y = box.max.y - end(m_drawnObject->m_top, drawn.max.y);
    if (align == DrawnObjectAlign::Bottom && fix && !(useHelperPoint && m_drawnObject->m_bottom))
        way.y += GuiManager::Aspect4x3() ? fix->FixBottomDistancePad : fix->FixBottomDistance;
    root->SetPosition(root->Position() + Vector3(way.x, way.y, 0));
    m_started = true;
}

void Component_NGUI_DrawnObjectIcon::ScaleParticles(float scale) {
    float growth = scale / std::exchange(m_particleScale, scale);
    auto grow = [&](Range& range) { range = {range.min * growth, range.max * growth}; };
    for (const auto& particles : m_drawnObject->m_root->GetComponentsInChildren<ParticleSystem>(true)) {
        if (particles->scalesWithNode) continue;
        grow(particles->size);
        grow(particles->speed);
        particles->radius *= growth;
        particles->length *= growth;
        particles->velocity = particles->velocity * growth;
        particles->gravity *= growth;
    }
}

// ---- What objects and widgets define ----

void Component_UIColliderBounds::Describe(Fields<Component_UIColliderBounds>& fields) {
    fields.Require<&Component_UIColliderBounds::UICollider>();
}
void Component_UIColliderBounds::Awake() {
    UICollider->SetEnabled(false);  // it keeps its size anyway
}
void NGUIIconFix::Describe(Fields<NGUIIconFix>& fields) {
    fields.Add<&NGUIIconFix::FixScale>().Add<&NGUIIconFix::FixBottomDistance>();
    fields.Add<&NGUIIconFix::FixBottomDistancePad>();
}

// ---- Where in the widget ----

Component_NGUI_DrawnObjectIcon::Place Component_NGUI_DrawnObjectIcon::GetPlace() const {
    bool isAtBottom = m_alignToBottom || (m_useObjUIColliderSize && m_alignUIColliderBottom);
    return {isAtBottom ? DrawnObjectAlign::Bottom : DrawnObjectAlign::Center, m_useObjHelperPoint,
            m_useObjUIColliderSize, true, GetComponent<NGUIIconFix>()};
}
Component_NGUI_DrawnObjectIcon::Place Component_NGUI_DrawnObjectIconNew::GetPlace() const {
    auto setting = GetComponent<DrawnObjectIconSetting>();
    if (setting) return {setting->Align, setting->UseHelperPoint, true};
    Place place = Component_NGUI_DrawnObjectIcon::GetPlace();
    return {place.align, place.useHelperPoint, true};
}
void DrawnObjectIconSetting::Describe(Fields<DrawnObjectIconSetting>& fields) {
    fields.Add<&DrawnObjectIconSetting::Align>().Add<&DrawnObjectIconSetting::UseHelperPoint>();
}

// ---- By itself ----

void Component_AutoInitDrawnObjectIcon::Describe(Fields<Component_AutoInitDrawnObjectIcon>& fields) {
    using T = Component_AutoInitDrawnObjectIcon;
    fields.Require<&T::PrefabName>().Add<&T::AlignBottom>().Add<&T::RemoveIconAnimTween>();
}
void Component_AutoInitDrawnObjectIcon::Awake() {
    auto slot = GetComponent<Component_NGUI_DrawnObjectIcon>();
    if (!slot || !MatchObjectDefinition::Find(PrefabName)) return;
    Ref<DrawnObject> icon = DrawnObject::CreateIcon_ForNGUI(
        PrefabName, {.container = slot,
                     .sortOrderRemapType = SortOrderTransferTypeID::CollapseToZ,
                     .anchorToBottomOfBounds = AlignBottom,
                     .removeParticleSystems = true,
                     .changeSortingLayer = true});
    if (icon && RemoveIconAnimTween) Destroy(Ref<Component>(icon->m_baseAnimComponent));
}
