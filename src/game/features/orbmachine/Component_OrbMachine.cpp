#include "features/orbmachine/Component_OrbMachine.h"

#include <algorithm>

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/Component_LootDetailItem.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orbmachine/OrbMachineToBubbleMgr.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;
using Page = OrbMachineData::Page;

namespace {
constexpr Color k_white{1, 1, 1}, k_grey{0.5f, 0.5f, 0.5f};

OrbMachineMgr& Machine() {
    return OrbMachineMgr::GetInstance();
}
Observable<int>& PageIndex() {
    return Machine().MachineData.PageIndex;
}
Observable<bool>& IsMaking() {
    return OrbMachineToBubbleMgr::Instance().InBubbleMode;
}
}  // namespace

// ---- The screen ----

void Component_OrbMachine::Describe(Fields<Component_OrbMachine>& fields) {
    using T = Component_OrbMachine;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Pages", &T::m_pages).Require("Tabs", &T::m_tabs);
    fields.Require("WhenUnlocked", &T::m_whenUnlocked).Require("CostLabel", &T::m_price);
    fields.Require("BtnStartMakeOrb", &T::m_start).Require("BtnStopMakeOrb", &T::m_stop);
    fields.Handler<&T::Unlock>().Handler<&T::StartMaking>();
    fields.Handler<&T::StopMaking>().Handler<&T::OpenMagicPool>();
    fields.Handler<&T::Sort>();
}

void Component_OrbMachine::Start() {
    SetText(m_price, std::to_string(OrbMachineMgr::UnlockPoint));
    for (int i = 0; i < m_tabs.Count(); ++i)
        m_tabs[i]->Changed.Add({this, [i](bool isOn) {
                                    if (isOn) PageIndex() = i + Page::How;
                                }});
    PageIndex() = !Machine().MachineData.Unlocked ? Page::Locked : IsMaking() ? Page::Make : Page::Merge;
    PageIndex().Subscribe({this, &Component_OrbMachine::ShowPage});
    Machine().MachineData.Unlocked.Subscribe({this, &Component_OrbMachine::OnUnlocked});
    IsMaking().Subscribe({this, [this](bool isMaking) {
                              Show(m_start, !isMaking);
                              Show(m_stop, isMaking);
                          }});
    Currencies::S().ReactiveSteam.Subscribe(
        {this, [this](int steam) { m_start->SetNormalColor(steam > 0 ? k_white : k_grey); }});
}

void Component_OrbMachine::OnUnlocked(bool isUnlocked) {
    Show(m_whenUnlocked, isUnlocked);
    if (!isUnlocked)
        PageIndex() = Page::Locked;
    else if (PageIndex() == Page::Locked)
        PageIndex() = Page::How;
}
void Component_OrbMachine::ShowPage(int page) {
    if (page >= Page::How && !Machine().MachineData.Unlocked) return;
    for (int i = 0; i < m_pages.Count(); ++i) Show(m_pages[i], i == page);
    if (page >= Page::How) SetChosen(m_tabs[page - Page::How], true);
}

void Component_OrbMachine::Unlock() {
    AskToUnlock().Forget();
}
Task<> Component_OrbMachine::AskToUnlock() {
    if (co_await OrbMachineMgr::Ask("BuyConfirm_Universal",
                                    Format(Texts::BM_UnlockWindowTips(), OrbMachineMgr::UnlockPoint)))
        co_await Machine().UnlockWithServer();
}

void Component_OrbMachine::StartMaking() {
    if (Currencies::GetCurrencyAmount(CurrencyID::Steam) < 1)
        return ToastMgr::Toast(Texts::BM_MakeOrbOFFTips());
    OrbMachineToBubbleMgr::Instance().SetToBubbleMode(true);
    m_definition->TryClosePanel();
}
void Component_OrbMachine::StopMaking() {
    OrbMachineToBubbleMgr::Instance().SetToBubbleMode(false);
}
void Component_OrbMachine::OpenMagicPool() {
    PopupManager::Show(
        ::Make<MagicPool_ModalDef>(MagicPool_ModalDef::OnFeature, std::atoi(MagicPoolMgr::k_orbMachine)));
}

Task<> Component_OrbMachine::SortBundles() {
    if (PageIndex() != Page::Merge) {
        if (co_await OrbMachineMgr::Ask("BuyConfirm_Universal", Texts::BM_GoToMergeBubbleTips()))
            PageIndex() = Page::Merge;
        co_return;
    }
    if (!Machine().MachineData.NeedSort()) co_return ToastMgr::Toast(Texts::NeedNoSorting());
    if (GameSettings::S().OrbMachineSortOrbConfirm &&
        !co_await OrbMachineMgr::Ask("BuyConfirm_Universal", Texts::BM_SortingTips()))
        co_return;
    if (Machine().Sort()) ToastMgr::Toast(Texts::SortingComplete());
}

// ---- What is in it ----

void Component_NGUI_OrbMachineMergePanel::Describe(Fields<Component_NGUI_OrbMachineMergePanel>& fields) {
    using T = Component_NGUI_OrbMachineMergePanel;
    fields.Require<&T::Grid>().Require<&T::MergeBtn>().Require<&T::Nothing>();
    fields.Handler<&T::MergeAll>();
}

void Component_NGUI_OrbMachineMergePanel::Start() {
    Machine().MachineData.OrbsCnt.Subscribe({this, [this](int) { m_isDue = true; }});
}
void Component_NGUI_OrbMachineMergePanel::Update() {
    if (!std::exchange(m_isDue, false)) return;
    const auto& bundles = Machine().MachineData.BundlesInOrbMachine();
    FillRows<Component_LootDetailItem>(
        Grid, "Bubble_Cell", bundles, [](Component_LootDetailItem& cell, const Shared<LootBundle>& bundle) {
            cell.SetLootBundle(bundle);
            cell.onClick = {&Machine(), [bundle](Ref<Component_LootDetailItem>) {
                                Machine().ExitOrbMachine(bundle).Forget();
                            }};
        });
    Show(Nothing, bundles.IsEmpty());
    MergeBtn->SetNormalColor(bundles.Count() < OrbMachineMgr::OrbMachineMax ? k_grey : k_white);
}

void Component_NGUI_OrbMachineMergePanel::MergeAll() {
    if (Machine().MachineData.OrbsCnt < OrbMachineMgr::OrbMachineMax)
        return ToastMgr::Toast(Texts::BM_OrbNotFullTips());
    Merge().Forget();
}
Task<> Component_NGUI_OrbMachineMergePanel::Merge() {
    Shared<ModalDialogDefinition> screen = PopupManager::GetCurrentDefinition();
    if (co_await Machine().MergeOrbs()) screen->TryClosePanel();
}

// ---- One kind or its family ----

void Component_MakeOrbWithChain::Describe(Fields<Component_MakeOrbWithChain>& fields) {
    using T = Component_MakeOrbWithChain;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Body>().Require<&T::SameMode>().Require<&T::ChainMode>();
    fields.Add<&T::IsAdd2MachineMode>();
}

void Component_MakeOrbWithChain::Start() {
    OrbMachineData& data = Machine().MachineData;
    bool& onlySame = IsAdd2MachineMode ? data.AddOrbMachineSameDefinition : data.MakeOrbSameDefinition;
    bool hasChain = Machine().ActiveDefinition()->HasChain;
    if (!hasChain) onlySame = true;
    Show(ChainMode, hasChain);
    SetChosen(SameMode, onlySame);
    SetChosen(ChainMode, !onlySame);
    SameMode->Changed.Add({this, [this, &onlySame](bool isOn) {
                               onlySame = isOn;
                               Refresh();
                           }});
    Refresh();
}
int Component_MakeOrbWithChain::CountOf(bool onlySame) const {
    Ptr<MatchObjectDefinition> kind = Machine().ActiveDefinition();
    if (IsAdd2MachineMode)
        return std::min({OrbMachineMgr::QuerySameOrbs(kind, onlySame).Count(), Machine().GetOrbMachineSpace(),
                         OrbMachineMgr::GetMaxCountByTime()});
    return std::min(OrbMachineMgr::QuerySameChainObjects(kind, onlySame).Count(),
                    Currencies::GetCurrencyAmount(CurrencyID::Steam));
}
void Component_MakeOrbWithChain::Refresh() {
    bool onlySame = SameMode->IsChosen();
    int count = CountOf(onlySame);
    if (IsAdd2MachineMode)
        SetText(Body, Format(onlySame ? Texts::AddOrbAllSame() : Texts::AddOrbAllChain(), 2 * count, count));
    else
        SetText(Body, Format(onlySame ? Texts::MakeOrbAllSame() : Texts::MakeOrbAllChain(), count, count));
}

// ---- On the HUD ----

void Component_NGUI_StopMakeOrbBtn::Describe(Fields<Component_NGUI_StopMakeOrbBtn>& fields) {
    fields.Handler<&Component_NGUI_StopMakeOrbBtn::Stop>();
}
void Component_NGUI_StopMakeOrbBtn::Awake() {
    IsMaking().Subscribe({this, [this](bool isMaking) { Show(GetNode(), isMaking); }});
}
void Component_NGUI_StopMakeOrbBtn::Stop() {
    OrbMachineToBubbleMgr::Instance().SetToBubbleMode(false);
}

void Component_HUD_OrbMachineBtn::Awake() {
    Machine().MachineData.HasShown.Subscribe(
        {this, [this](bool isShown) { Show(GetNode(), isShown && Game::InHomeCampArea()); }});
}
