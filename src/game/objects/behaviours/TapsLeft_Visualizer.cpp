#include "objects/behaviours/TapsLeft_Visualizer.h"

#include <algorithm>
#include <cmath>

#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/motion/Animator.h"
#include "engine/picking/Collider.h"
#include "engine/ui/Ui.h"
#include "loot/LootTable.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "sound/AudioManager.h"

void TapsLeft_Visualizer::Refresh(Ref<DrawnObject> object) {
    if (object->m_tapVisualizer) object->m_tapVisualizer->TapAmountChanged();
    if (auto look = object->GetComponent<Component_PickedLook>()) look->TapAmountChanged();
}

void TapsLeft_Visualizer::Describe(Fields<TapsLeft_Visualizer>& fields) {
    using T = TapsLeft_Visualizer;
    fields.Add<&T::VFX_Mode>().Add<&T::animators>();
    fields.Add<&T::Interval>().Add<&T::speed>();
}

void TapsLeft_Visualizer::Start() {
    TapAmountChanged();
}
void TapsLeft_Visualizer::Update() {
    vfxTime += Time::Delta();
    if (vfxTime < Interval) return;
    vfxTime = Interval > 0 ? std::fmod(vfxTime, Interval) : 0;
    for (const Ref<Animator>& each : animators)
        if (each) each->Trigger("Play");
}
void TapsLeft_Visualizer::OnDestroy() {
    for (const Slot& slot : m_slots)
        if (slot.icon) slot.icon->DestroyDrawnObject_UI_Icon();
}

void TapsLeft_Visualizer::Remove(const std::string& reason) {
    ReportFault(reason);
    Destroy(Ref<Component>(this));
}

void TapsLeft_Visualizer::Init() {
    m_initialized = true;
    Ref<Node> parent = GetNode()->Parent();
    m_drawnObject = parent ? parent->GetComponent<DrawnObject>() : nullptr;
    if (!m_drawnObject) return Remove("TapsLeft_Visualizer 不是 DrawnObject 的直接子对象. 自动移除.");
    m_drawnObject->m_tapVisualizer = this;
    if (m_drawnObject->IsIcon) return;
    const auto& taps = m_drawnObject->Definition->TapBehavior;
    if (!taps)
        return Remove("[" + parent->Name() +
                      "]TapsLeft_Visualizer组件需要在道具表中设置TapBehavior字段.已自动移除.");
    if (VFX_Mode) {
        for (const Ref<Animator>& each : animators) each->SetSpeed(speed);
        return;
    }
    if (!animators.IsEmpty()) LogInfo("设置了特效信息,但是没有启用特效模式");
    for (const Ref<Node>& place : GetNode()->Children()) m_slots.Add({.place = place});
    if (m_slots.IsEmpty())
        return Remove("TapsLeft_Visualizer 没有 子对象. 该组件需要至少一个子对象来显示icon等信息.");
    Ptr<LootTable> table =
        taps->CreateOnTap.empty() ? nullptr : LootTable::GetLoot_CreateIfNecessary(taps->CreateOnTap);
    if (table) m_drawnIconPrefab = table->GetDefaultLootPrefab();
    if (m_drawnIconPrefab.empty()) Remove("TapsLeft_Visualizer 需要设置默认掉落组.来显示掉落物品的icon.");
}

void TapsLeft_Visualizer::TapAmountChanged() {
    if (!m_initialized) Init();
    bool isPulsing = VFX_Mode && m_drawnObject && m_drawnObject->m_tapsLeft > 0;
    if (!isPulsing) vfxTime = 0;
    SetEnabled(isPulsing);
    if (m_drawnIconPrefab.empty()) return;
    int shown = 0;
    for (const Slot& slot : m_slots) shown += slot.isShown;
    int wanted = std::clamp(m_drawnObject->m_tapsLeft, 0, m_slots.Count());
    for (; shown < wanted; ++shown) ShowOne();
    for (; shown > wanted; --shown) HideOne();
}

/// A random slot; otherwise the first.
int TapsLeft_Visualizer::AnySlot(bool isShown) const {
    int chosen = Globals::RandomInt(0, m_slots.Count() - 1);
    if (m_slots[chosen].isShown == isShown) return chosen;
    return m_slots.FindIndex([=](const Slot& slot) { return slot.isShown == isShown; });
}

void TapsLeft_Visualizer::ShowOne() {
    Slot& slot = m_slots[AnySlot(false)];
    if (!slot.icon) {
        slot.icon = DrawnObject::CreateIcon_ForInWorld(m_drawnIconPrefab);
        if (!slot.icon) return;
        auto collider = slot.place->GetComponent<BoxCollider>();
        Ref<Node> root = slot.icon->m_root;
        if (collider) Globals::SetLocalScaleToXOnLargestSide(root, collider->Size().x, true);
        root->SetParent(slot.place);
        root->SetLocalPosition({0, 0, -0.1f});
        root->SetLocalRotation({});
    }
    slot.isShown = true;
    slot.icon->m_root->SetActive(true);
    ObjectAnim::PlayNewObjectAppear(slot.icon);
    AudioManager::PlayAt("SFX_ObjectGrowsOrMiscAppears", m_drawnObject->GetNode());
}
void TapsLeft_Visualizer::HideOne() {
    Slot& slot = m_slots[AnySlot(true)];
    slot.isShown = false;
    if (slot.icon) slot.icon->m_root->SetActive(false);
}

// ---- Nests ----

void Component_Nest::Start() {
    auto object = GetComponent<DrawnObject>();
    if (object && object->Definition && object->HasTapsAvailable()) Tapped(object->m_tapsLeft);
}
void Component_Nest::Tapped(int eggsLeft) {
    for (int i = 0; i < m_eggGameObjectRenderers.Count(); ++i)
        Show(m_eggGameObjectRenderers[i], i < eggsLeft);
}
void Component_Nest::Describe(Fields<Component_Nest>& fields) {
    fields.Add<&Component_Nest::m_eggGameObjectRenderers>();
}

// ---- After the harvest ----

void Component_PickedLook::Describe(Fields<Component_PickedLook>& fields) {
    fields.Require("picked", &Component_PickedLook::m_picked);
}
void Component_PickedLook::TapAmountChanged() {
    auto object = GetComponent<DrawnObject>();
    auto picture = GetComponent<SpriteRenderer>();
    if (!object || !picture) return;
    if (!m_ripe) m_ripe = picture->GetSprite();
    picture->SetSprite(object->IsIcon || object->HasTapsAvailable() ? m_ripe : m_picked);
}
