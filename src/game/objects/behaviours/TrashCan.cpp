#include "objects/behaviours/TrashCan.h"

#include <algorithm>
#include <cmath>

#include "ads/ReRir.h"
#include "board/grid/Board.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/ITimerService.h"
#include "loot/LootAdsDefinition.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/DieLoot.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/records/ObjectRecords.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/ModalDialogPlain.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char* k_panel = "NGUI_InWorld_ProgressMeter_DestructionItem";

Ref<Component_TrashCan> On(const Ref<DrawnObject>& object) {
    return object ? object->GetComponent<Component_TrashCan>() : nullptr;
}
}  // namespace

Component_TrashCan::Component_TrashCan() = default;
Component_TrashCan::~Component_TrashCan() = default;

// ---- What falls in ----

void Component_TrashCan::BecomeTrashcan(Ref<DrawnObject> object) {
    if (On(object)) return;
    object->GetNode()->AddComponent<LifeTimer>();
    object->GetNode()->AddComponent<Component_TrashCan>();
}

static bool IsRubbish(const MatchObjectDefinition& kind) {
    return kind.Type == MatchObjectDefinitionTypeID::Base && !kind.CanNotDestruction;
}
bool Component_TrashCan::Accepts(const Ref<DrawnObject>& can, const Ref<DrawnObject>& object) {
    Ref<Component_TrashCan> self = On(can);
    return self && self->CanTrash() && IsRubbish(*object->Definition);
}
bool Component_TrashCan::MustWait(const Ref<DrawnObject>& can, const Ref<DrawnObject>& object) {
    Ref<Component_TrashCan> self = On(can);
    return self && !self->CanTrash() && IsRubbish(*object->Definition);
}

bool Component_TrashCan::TakeDropped(const Ref<DrawnObject>& can, const Ref<DrawnObject>& dropped) {
    Ref<Component_TrashCan> self = On(can);
    if (!self || !self->CanTrash() || dropped->IsBusy()) return false;
    if (DrawnObject::IsPreventSell(dropped->Definition)) {
        std::string name = dropped->Definition->Name();
        PopupManager::Show(
            ModalGeneric1ButtonDefinition::Create(Format(Texts::DialogCannotSellLast_Title(), name),
                                                  Format(Texts::DialogCannotSellLast_Body(), name)));
        dropped->InvalidPlacementDrop();
        return true;
    }
    // From here on the can owns it, in its save too.
    self->rubbish = std::make_unique<SaveData_DrawnObject>(dropped->GetSaveDataObject());
    self->rubbishState = TrashStatus::Prepare;
    dropped->DestroyDrawnObject(DeathReasonID::ToBubble);
    self->AskFirst();
    return true;
}

void Component_TrashCan::AskFirst() {
    waitUserOperate = true;
    auto question = ModalGeneric2ButtonDefinition::Create(
        Texts::DestructionItemInfo_6(), Texts::DestructionItemInfo_2(), Texts::Button_Okay());
    question->CloseWithExternalTap = false;
    question->ConfirmCallback = {this, &Component_TrashCan::ConfirmTrash};
    question->CloseCallback = {this, &Component_TrashCan::CancelTrash};
    PopupManager::Show(question);
}

void Component_TrashCan::ConfirmTrash() {
    if (!std::exchange(waitUserOperate, false)) return;
    int seconds = m_can->Definition->destructionTime;
    rubbishState = TrashStatus::Trashing;
    completeUnix = ZoServices::Now() + seconds;
    m_life->StartCoolDown(seconds, true);
}
/// Also called when the question is just closed. After a yes there is nothing left to cancel.
void Component_TrashCan::CancelTrash() {
    if (std::exchange(waitUserOperate, false)) ReleaseRubbish();
}

void Component_TrashCan::ReleaseRubbish() {
    if (!rubbish || !Board::Exists()) return;  // it was saved with the can
    rubbishState = TrashStatus::None;
    std::unique_ptr<SaveData_DrawnObject> record = std::move(rubbish);
    if (m_life) m_life->Clear();
    // Even on a full board, there may be room where it stood.
    if (Ref<DrawnObject> object = DrawnObject::LoadFromSave_Entity(*record, true))
        Globals::MoveDropToFreeMetaCell(object, ObjectPlacementMoveTypeID::Swoop, true, true);
}

void Component_TrashCan::DigestionComplete() {
    if (!IsDigesting()) return;
    m_life->Clear();
    rubbish = nullptr;
    rubbishState = TrashStatus::None;
    completeUnix = 0;
}

// ---- Its life ----

void Component_TrashCan::Start() {
    m_can = GetComponent<DrawnObject>();
    m_life = GetComponent<LifeTimer>();
    m_life->AddOnTimeExpired({this, &Component_TrashCan::DigestionComplete});
    if (!IsDigesting()) return;
    const int64_t whole = m_can->Definition->destructionTime;
    const int64_t left =
        std::min(completeUnix - ZoServices::Now(), whole);  // the clock may have been set back
    const int64_t passed = whole - left;
    completeUnix = ZoServices::Now() + left;
    if (left < 1)
        DigestionComplete();
    else if (!m_life->IsExecuting())
        m_life->StartCoolDown(double(left + passed), true, double(passed));
}
/// For a game that was killed while the question was open.
void Component_TrashCan::Update() {
    if (rubbishState == TrashStatus::Prepare && !waitUserOperate) ReleaseRubbish();
}

void Component_TrashCan::SavePart(SaveData_DrawnObject& record) const {
    SaveData_Trashcan saved;
    if (rubbish) saved.rubbish = *rubbish;
    saved.status = int(rubbishState);
    saved.completeUnix = completeUnix;
    record.m_TrashcanInfo = std::move(saved);
}
void Component_TrashCan::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_TrashcanInfo || !record.m_TrashcanInfo->rubbish) return;
    rubbish = std::make_unique<SaveData_DrawnObject>(*record.m_TrashcanInfo->rubbish);
    rubbishState = TrashStatus(record.m_TrashcanInfo->status);
    completeUnix = record.m_TrashcanInfo->completeUnix;
}

// ---- Waiting less ----

float Component_TrashCan::GetSpeedUpTime() const {
    constexpr float k_usual = 0.05f;  // share of the remaining time that is taken off
    const std::string& id = m_can->Definition->destructionAdsLoot;
    Ptr<LootAdsDefinition> group = LootAdsDefinition::Find(id);
    if (!group) {
        LogError("没有该掉落组信息:" + id);
        return k_usual;
    }
    LootAdsDefinition::Drawn drawn = group->Prob();
    return drawn && !drawn->IsEmpty() ? TryParse<float>((*drawn->begin()).key).value_or(k_usual) : k_usual;
}

void Component_TrashCan::SpeedUp() {
    completeUnix -= m_life->SpeedUp(double(GetSpeedUpTime()));
    ToastMgr::Toast(Texts::DestructionItemInfo_5());
}

std::string Component_TrashCan::GetRubbishPrefabName() const {
    return rubbish ? rubbish->m_prefabName : std::string();
}

bool Component_TrashCan::TogglePanel(const Ref<DrawnObject>& can) {
    Ref<Component_TrashCan> self = On(can);
    if (!self || !self->IsDigesting()) return false;
    if (!TapSwitchesPanels(can)) return true;
    auto fill = [=](Ref<UiProgressBar> bar, Ref<Node> panel, bool) {
        if (!self->m_life->IsExecuting()) return Component_NGUI_InWorld_Adapter::Hide(k_panel, panel);
        if (auto view = panel->GetComponentInChildren<Component_NGUI_ShowDieLoot>(true))
            view->ShowItem(self->GetRubbishPrefabName());
        SetValue(bar, self->m_life->Value());
        SetText(panel->GetComponentInChildren<UiLabel>(true),
                TimeSpans::Format(self->m_life->TimeRemaining()));
    };
    Component_NGUI_InWorld_Adapter::Toggle(k_panel, can->GetNode(),
                                           {.callback = {self, fill},
                                            .speedUp = {self, [=](Ref<Node>) { self->OpenPopup(); }},
                                            .alwaysShowSpeedUpBtn = true});
    return true;
}

void Component_TrashCan::OpenPopup() {
    m_can->Deselect();
    auto answer = [this](bool isSpeedUp) {
        if (isSpeedUp)
            return ReRir::ShowRewardVideoWithPopup(Localization::Get("Ads/Ads_Tips_5"), "TrashcanSpeedUp",
                                                   {this, &Component_TrashCan::SpeedUp},
                                                   {.isOfUse = {this, [this] { return IsDigesting(); }}});
        auto question = ModalGeneric2ButtonDefinition::Create(
            Localization::Get("Dialogs/Settings_OpenTipsButton"), Texts::DestructionItemInfo_3());
        question->CloseWithExternalTap = false;
        question->ConfirmCallback = {this, [this] {
                                         Component_NGUI_InWorld_Adapter::Hide(k_panel);
                                         if (IsDigesting()) ReleaseRubbish();
                                         PopupManager::RemoveFromQueue(TrashConfirmDefinition::k_popup);
                                     }};
        PopupManager::Show(question);
    };
    PopupManager::Show(Make<TrashConfirmDefinition>(GetRubbishPrefabName(), m_life->GetRunningID(),
                                                    Callback<void(bool)>{this, answer}));
}

void TrashCanConfirmPanel::Describe(Fields<TrashCanConfirmPanel>& fields) {
    using T = TrashCanConfirmPanel;
    fields.Require<&T::Cooldown>().Require<&T::DrawnFocalObject>();
    fields.Handler<&T::ConfirmTrash>().Handler<&T::CancelTrash>();
    fields.Handler<&T::Hide>();
}
void TrashCanConfirmPanel::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    _definition = definition.As<TrashConfirmDefinition>();
    if (_definition) DrawnFocalObject->ShowObject(_definition->FocalObject, false);
}
void TrashCanConfirmPanel::Update() {
    if (!_definition) return;
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(_definition->timerId);
    SetText(Cooldown, TimeSpans::Format(timer ? float(timer->RemainingTime) : 0));
}
void TrashCanConfirmPanel::Hide() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
void TrashCanConfirmPanel::ConfirmTrash() {
    Hide();
    _definition->callBack(true);
}
void TrashCanConfirmPanel::CancelTrash() {
    constexpr int k_roomNeeded = 2;
    if (Board::Instance()->BoardTooFullForCount(k_roomNeeded))
        return ToastMgr::Toast(Texts::DestructionItemInfo_8());
    Hide();
    _definition->callBack(false);
}
