#include "objects/farm/Component_ShowOrder.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/FarmAreaMgr.h"
#include "objects/farm/SetFarmDefinition.h"
#include "objects/farm/VezWorkManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

// ---- One kind of things ----

void Component_OrderItem::Init(const std::string& name, int count) {
    m_kind = MatchObjectDefinition::Find(name);
    DrawnObject::CreateIcon_ForNGUI(name, {.container = icon});
    int owned = FarmAreaMgr::GetCountOfRequestedItemAvailableInLevel(name).Count();
    SetText(labelName, m_kind ? m_kind->Name() : "");
    SetText(lableCount, "x" + std::to_string(count));
    SetText(progressLabel, Format(owned < count ? Texts::HomeExplore_23() : Texts::HomeExplore_22(), count,
                                  std::min(owned, count)));
    Show(SpCheck, owned >= count);
    Show(lableCount, owned < count);
}

void Component_OrderItem::Fill(const List<Ref<Component_OrderItem>>& places,
                               const OrderDefinition::Goods& goods) {
    for (const auto& place : places) Show(place, false);
    int next = 0;
    for (const auto& [name, count] : goods) {
        if (next == places.Count()) return;
        Show(places[next], true);
        places[next++]->Init(name, count);
    }
}

void Component_OrderItem::ShowItemInfo() {
    if (!m_kind) return;
    auto info = ModalGeneric1ButtonDefinition::Create(m_kind->Name(), m_kind->DescriptionShort_Base());
    info->FocalObject = m_kind->PrefabName;
    PopupManager::Show(info);
}

void Component_OrderItem::Describe(Fields<Component_OrderItem>& fields) {
    using T = Component_OrderItem;
    fields.Require<&T::icon>().Require<&T::labelName>();
    fields.Require<&T::lableCount>().Require<&T::progressLabel>();
    fields.Require<&T::SpCheck>().Handler<&T::ShowItemInfo>();
}

// ---- All of them ----

void Component_ShowOrder::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto shown = definition.As<ShowOrderDefinition>();
    if (!shown || !shown->Target || !shown->Target->WorkBar)
        throw InvalidOperation("there is no land to work on");
    if (shown->Goods.IsEmpty())
        if (auto order = OrderDefinition::Find(shown->OrderId)) shown->Goods = order->DrawGoods();
    Component_OrderItem::Fill(items, shown->Goods);
    m_isAllThere = FarmAreaMgr::IsAllThere(shown->Goods);
}

/// Goods can only be handed over while a dragon works.
void Component_ShowOrder::Update() {
    auto shown = m_definition.As<ShowOrderDefinition>();
    if (shown && !IsClosing())
        SetUsable(btn_Commit, m_isAllThere && shown->Target && shown->Target->WorkBar->CanSpeedUp());
}

void Component_ShowOrder::OnCommit() {
    auto shown = m_definition.As<ShowOrderDefinition>();
    if (shown && !IsClosing()) HandOver(shown, shown->Target, shown->Goods).Forget();
}

void Component_ShowOrder::Describe(Fields<Component_ShowOrder>& fields) {
    using T = Component_ShowOrder;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::items>().Require<&T::btn_Commit>().Handler<&T::OnCommit>();
}

Task<> HandOver(Shared<ModalDialogDefinition> screen, Ref<DrawnObject> land, OrderDefinition::Goods goods) {
    if (!FarmAreaMgr::IsAllThere(goods)) co_return ToastMgr::Toast(Texts::HomeExplore_11());
    if (!land || !land->WorkBar->CanSpeedUp()) co_return;
    LogInfo("点击上交工作订单数据!" + land->WorkBar->Work().Id);
    if (!co_await VezWorkManager::Confirm() || !land || !land->WorkBar->CanSpeedUp()) co_return;
    PopupManager::RemoveCurrentOrFromQueue(screen);
    PopupManager::RemoveFromQueue(SetFarmDefinition::k_panel);
    if (!FarmAreaMgr::SubmitOrder(land, goods)) co_return ToastMgr::Toast(Texts::HomeExplore_11());
    if (land->Constructible) land->Constructible->OnOrderComplete();
}
