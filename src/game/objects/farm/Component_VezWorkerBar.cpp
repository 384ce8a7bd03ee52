#include "objects/farm/Component_VezWorkerBar.h"

#include <fmt/format.h>

#include <cmath>

#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/platform/App.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/ITimerService.h"
#include "fx/FloatingText.h"
#include "level/GameActionHandler.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/farm/SetFarmDefinition.h"
#include "objects/farm/VezWorkManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/records/ObjectRecords.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/ModalDialogPlain.h"

namespace Texts = ScriptLocalization::Script;
using Bar = Component_VezWorkerBar;

namespace {
constexpr const char* k_meter = "NGUI_InWorld_ProgressMeter_FarmLand";

ITimerService& Timers() {
    return ZoServices::GetTimerService();
}
}  // namespace

void Bar::Register() {
    RegisterComponent<Bar>();
    ISavedPart::AddWhenLoaded([](Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
        if (record.m_WorkBarData && !object->WorkBar) object->AddComponent<Bar>();
    });
    CustomCalls::Register("CustomCall_TapForFarm", [](Ref<DrawnObject> object, CallDetails) {
        if (object->WorkBar) object->WorkBar->Tapped();
        return bool(object->WorkBar);
    });
}

void Bar::AddTo(Ref<DrawnObject> land) {
    Ptr<const WorkDefinition> work = WorkDefinition::Find(land->Definition->WorkID);
    if (!work) return;
    AddTo(land, work);
    if (work->OnTapNumRangeI && !land->Definition->InfiniteTaps)
        land->m_tapsLeft = land->m_startingTaps = work->OnTapNumRangeI->Random();
}
void Bar::AddTo(Ref<DrawnObject> land, Ptr<const WorkDefinition> work) {
    if (!work || land->WorkBar) return;
    auto bar = land->AddComponent<Bar>();
    bar->_workDefinition = work;
    bar->ResetOrderId();
    if (auto place = bar->SharedPlace()) place->Init(work, work->GemsCost, true);
}
void Bar::SetArea(FogGroupID area) {
    fogGroupID = area;
    if (auto place = SharedPlace()) place->fogGroupID = area;
}

void Bar::Awake() {
    m_drawnObject = GetComponent<DrawnObject>();
    m_drawnObject->WorkBar = this;
    m_drawnObject->OnDrawnObjDestroyed.Add({this, [this](Ref<DrawnObject>) {
                                                if (Status == WorkStatus::Waiting ||
                                                    Status == WorkStatus::Working)
                                                    StopFarm();
                                                BringDragonBack();
                                            }});
}
void Bar::OnDestroy() {
    if (_timerData) Timers().RemoveListener(_timerData->ID);
}

void Bar::ResetOrderId() {
    QuestID = Work().ChooseOrder();
    if (auto place = SharedPlace()) place->QuestID = QuestID;
}
std::string Bar::GetTimerID() const {
    return fmt::format("{}_{}_WorkerBar", std::string(m_drawnObject->Definition->PrefabName),
                       m_drawnObject->Guid());
}

// ---- Saving ----

void Bar::SavePart(SaveData_DrawnObject& record) const {
    record.m_WorkBarData = SaveData_WorkerBar{.m_WorkId = Work().Id,
                                              .m_QuestId = QuestID,
                                              .m_WorkStatus = int(Status),
                                              .m_EndTime = endTime,
                                              .m_MonsterGuid = monsterGuid};
}
void Bar::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_WorkBarData) return;
    const SaveData_WorkerBar& part = *record.m_WorkBarData;
    _workDefinition = WorkDefinition::Find(part.m_WorkId);
    if (!_workDefinition) _workDefinition = WorkDefinition::Find(m_drawnObject->Definition->WorkID);
    if (!_workDefinition) throw InvalidOperation("there is no work " + part.m_WorkId);
    QuestID = part.m_QuestId;
    Status = WorkStatus(part.m_WorkStatus);
    endTime = part.m_EndTime;
    monsterGuid = part.m_MonsterGuid;
}

/// Resumes what was going on when the game was saved.
void Bar::Start() {
    bool yieldsByTaps = m_drawnObject->Definition->Event_WorkCompleteFunction == "CustomCall_TriggerTap";
    if (yieldsByTaps && !m_drawnObject->HasTapsAvailable()) {
        BringDragonBack();
        m_drawnObject->TrySetToSetToDying(DeathReasonID::LifeTimedOut);
        return;
    }
    if (Status == WorkStatus::Working) {
        StartFarm();
        std::optional<MonsterInfo> dragon = Worker();
        if (!dragon) LogError(fmt::format("找不到工作中的精灵GUID:{}", monsterGuid));
        ShowProgress(dragon ? std::string(dragon->Definition->PrefabName) : iconName);
    } else if (Status == WorkStatus::Waiting) {
        Status = WorkStatus::None;
        Ref<DrawnObject> object = DrawnObject::Here().GuidMap[monsterGuid];
        Ref<Monster> dragon = object ? object->AsMonster() : nullptr;
        auto saved = dragon ? dragon->SavedMonsterState : MonsterStateID::Idle;
        if (saved == MonsterStateID::Temp ||  // it hadn't set out yet
            (saved == MonsterStateID::WaitFarming && dragon->SavedTargetGuid == m_drawnObject->Guid()))
            VezWorkManager::StartWork(m_drawnObject, dragon->CreateMonsterInfo()).Forget();
    } else if (Status == WorkStatus::Complete) {
        BringDragonBack();
        m_drawnObject->TryAddTapArrow(true);
    }
}

// ---- The work ----

void Bar::WaitMonster(uint64_t dragon) {
    Status = WorkStatus::Waiting;
    monsterGuid = dragon;
    StartFarm();
}
void Bar::GiveUpWaiting() {
    if (Status != WorkStatus::Waiting) return;
    Status = WorkStatus::None;
    StopFarm();
}
bool Bar::HasWorker(uint64_t dragon) const {
    return monsterGuid == dragon && (Status == WorkStatus::Working || Status == WorkStatus::Complete);
}
std::optional<MonsterInfo> Bar::Worker() const {
    const MonsterInfo* dragon = Monster::S().InActiveMonsters.Find(monsterGuid);
    return dragon && HasWorker(monsterGuid) ? std::optional(*dragon) : std::nullopt;
}

Ref<Component_Constructible> Bar::SharedPlace() const {
    Ref<Component_Constructible> place = m_drawnObject->Constructible;
    return place && !place->IsBuilding ? place : nullptr;
}
void Bar::StartFarm() const {
    if (auto place = SharedPlace()) place->StartFarm();
}
void Bar::StopFarm() const {
    if (auto place = SharedPlace()) place->StopFarm();
}

void Bar::StartWork(uint64_t dragon, const std::string& kind) {
    monsterGuid = dragon;
    Status = WorkStatus::Working;
    timeRemaining = timeDuration = Work().WorkTime;
    endTime = ZoServices::Now() + Work().WorkTime;
    ShowProgress(kind);
    if (!Timers().IsRemoteTimeDirty()) ToggleBar();
}

void Bar::ShowProgress(const std::string& kind) {
    iconName = kind;
    AddTimer().Forget();
}
Task<> Bar::AddTimer() {
    std::string land = m_drawnObject->ToString();
    try {
        co_await FollowTimer();
    } catch (const CancelledError&) {
    } catch (const std::exception& error) {
        LogError("创建倒计时失败 " + land + " " + error.what());
    }
}

Task<> Bar::FollowTimer() {
    ITimerService& timers = Timers();
    Shared<TimerData> timer = timers.GetTimer(GetTimerID());
    if (!timer) {
        co_await timers.UntilConnectServerTime();
        if (IsLeaving()) co_return;
        if (ZoServices::Now() >= endTime) co_return OnExpired();
        timer = Make<TimerData>(GetTimerID(), DateTime::UtcNow(), Work().WorkTime, true, false, true);
        timers.AddTimer(timer, true);
    }
    co_await Until({this, [=] { return timer->Status != EnumTimerStatus::NeedServerTime; }});
    if (timer->Status == EnumTimerStatus::EXPIRED) co_return OnExpired();
    Follow(timer);
    if (!timers.HasListener(timer->ID)) timers.AddListener(timer->ID, {this, &Bar::OnTimerCallback});
}

void Bar::Follow(Shared<TimerData> timer) {
    _timerData = timer;
    timeRemaining = timer->RemainingTime;
    timeDuration = timer->Duration;
}
void Bar::OnTimerCallback(std::string, double duration, double remaining, EnumTimerStatus status) {
    if (status == EnumTimerStatus::STARTED) {
        timeRemaining = remaining;
        timeDuration = duration;
    }
    if (status == EnumTimerStatus::EXPIRED) OnExpired();
}

/// If the player is just leaving, the work will be done when they return.
void Bar::OnExpired() {
    if (Game::S().IsChangingScenes) return;
    Timers().StopTimer(GetTimerID());
    _timerData = nullptr;
    Status = WorkStatus::Complete;
    if (auto place = SharedPlace()) {
        place->FinishBuilding();
        place->ResetWorkDelay().Forget();
    }
    if (!Monster::S().InActiveMonsters.Contains(monsterGuid))
        LogError(fmt::format("探索完成,但是找不到对应的精灵:{}", monsterGuid));
    BringDragonBack();
    TryCompleteWork();
}

/// Unless it is already back: by now it may be asleep, or working on another land.
void Bar::BringDragonBack() {
    const MonsterInfo* away = Monster::S().InActiveMonsters.Find(monsterGuid);
    if (Game::S().IsChangingScenes || App::IsQuitting() || !away ||
        away->StateID != MonsterStateID::Farming ||
        away->Record->m_monsterData->TargetUdid != m_drawnObject->Guid())
        return;
    Vector2 beside{m_drawnObject->DrawnBounds().min.x, m_drawnObject->Y()};  // not in front of the land
    if (Ref<Monster> dragon = Monster::ReturnToBoard(monsterGuid, beside)) dragon->SetToWander();
}

void Bar::TryCompleteWork() {
    Ref<DrawnObject> land = m_drawnObject;
    const std::string& yield = land->Definition->Event_WorkCompleteFunction;
    if (Status != WorkStatus::Complete || yield.empty() || land->IsDying() || land->IsBusy()) return;
    CustomCalls::Run(yield, land);
    if (auto taps = land->GetComponent<Component_OnTapBehavior>(); taps && !taps->HasSucceeded()) {
        land->TryAddTapArrow(true);
        if (land->Definition->InfiniteTaps)  // other lands say so themselves when they give the tap back
            FloatingText::CreateInfoText(Texts::Info_NotEnoughSpace(), InfoTextColorID::Red, land);
        return;
    }
    // A land that disappears with its work is saved as done until then.
    if (!land->IsDying()) Status = WorkStatus::None;
    land->TryRemoveTapArrow();
    GameActionHandler::RegisterAction(GameActionTypeID::Work, land, 1);
}

// ---- Ending it sooner ----

bool Bar::CanSpeedUp() const {
    return Status == WorkStatus::Working && _timerData && _timerData->Status == EnumTimerStatus::STARTED &&
           _timerData->RemainingTime > 0;
}

int Bar::Event_SpeedUpWork(int kind, float value) {
    Shared<TimerData> timer = Timers().GetTimer(GetTimerID());
    if (!timer) return 0;
    double seconds = 0;
    if (kind == 1) seconds = value;
    if (kind == 2) seconds = float(Work().WorkTime) * value;
    if (kind == 3) seconds = std::trunc(timer->RemainingTime) - 10;
    seconds = timer->SpeedUpValue(std::trunc(seconds));
    Follow(timer);  // if no time is left, it expires at its next tick
    m_drawnObject->OnDrawnObjProgressTrigger.CallEach("OnDrawnObjProgressTrigger", m_drawnObject);
    return int(seconds);
}

// ---- What the player sees ----

bool Bar::NeedNetwork() const {
    return Status == WorkStatus::Working &&
           (!_timerData || _timerData->Status == EnumTimerStatus::NeedServerTime);
}
float Bar::PercentElapsed() const {
    return Work().WorkTime > 0 ? float(timeRemaining / Work().WorkTime) : 0;
}

void Bar::OnProgressCallback(Ref<UiProgressBar> slider, Ref<UiLabel> label) const {
    SetValue(slider, timeDuration > 0 ? float(timeRemaining / timeDuration) : 0);
    SetText(label, TimeSpans::Format(timeRemaining));
}

void Bar::Tapped() {
    if (NeedNetwork()) return ToastMgr::Toast(_timerData ? Texts::HomeExplore_19() : Texts::HomeExplore_18());
    if (Status == WorkStatus::Complete) return TryCompleteWork();
    if (Status == WorkStatus::Working) {
        if (TapSwitchesPanels(m_drawnObject)) ToggleBar();
        return;
    }
    if (Status == WorkStatus::None && m_drawnObject->CanFarming()) OpenPanel();
}
void Bar::OpenPanel() {
    bool sharesArea = Status == WorkStatus::None && SharedPlace();
    PopupManager::Show(Make<SetFarmDefinition>(
        m_drawnObject, sharesArea ? SetFarmDefinition::k_olderDialog : SetFarmDefinition::k_panel));
}

void Bar::ToggleBar() {
    auto refresh = [this](Ref<UiProgressBar> bar, Ref<Node> panel, bool isFirst) {
        if (Status != WorkStatus::Working) return Component_NGUI_InWorld_Adapter::Hide(k_meter, panel);
        SetValue(bar, PercentElapsed());
        SetText(panel->GetComponentInChildren<UiLabel>(true), TimeSpans::Format(timeRemaining));
        auto icon = panel->GetComponentInChildren<FocalObjectView>(true);
        if (isFirst && icon) icon->ShowObject(iconName, false);
    };
    Component_NGUI_InWorld_Adapter::Toggle(k_meter, GetNode(),
                                           {.callback = {this, refresh},
                                            .speedUp = {this, [this](Ref<Node>) { OpenPanel(); }},
                                            .alwaysShowSpeedUpBtn = true});
}
