#include "level/Component_LevelMeter.h"

#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/ITimerService.h"
#include "level/BringHomeFromEvent.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "loot/LootAdsDefinition.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "save/records/ObjectRecords.h"
#include "text/TimeSpans.h"
#include "worldmap/LevelInfoDialog.h"

void Component_LevelMeterUI::Describe(Fields<Component_LevelMeterUI>& fields) {
    using T = Component_LevelMeterUI;
    fields.Add<&T::Lock>().Add<&T::StatueLabel>().Add<&T::LevelName>();
    fields.Add<&T::Stars>().Add<&T::StarContainer>();
}
void Component_LevelMeterUI::SetLevelStar(int stars) {
    for (size_t i = 0; i < Stars.size(); ++i) Show(Stars[i], int(i) < stars);
}

// ---- Its life ----

void Component_LevelMeter::Awake() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (m_drawnObject) m_drawnObject->m_LevelMeterComponent = this;
}
void Component_LevelMeter::Start() {
    if (m_drawnObject->IsIcon) return;
    if (m_drawnObject->IsOrnament()) return Destroy(Ref<Component>(this));
    StartTimer();
    if (invalid) return;
    m_progressMeter = m_drawnObject->AttachProgressBar("NGUI_InWorld_ProgressMeter_Stage", true);
    if (!m_progressMeter) return;
    m_progressMeter->AlwaysShowSpeedUpBtn = true;
    m_progressMeter->TryInitSpeedUpButton({this, &Component_LevelMeter::OnClick});
    m_progressMeter->CallOnUpdate(
        {this, [this](Ref<UiProgressBar> bar, Ref<UiLabel> label) {
             SetValue(bar, timeDuration > 0 ? float(timeRemaining / timeDuration) : 1);
             SetText(label, timeDuration > 0 ? TimeSpans::Format(timeRemaining) : "");
         }});
    Show(m_progressMeter->ProgressBar, _visible);
    if (currentStatus == ItemLevelStaus::LOCKED && MLevelID.empty()) FindLevel();
    RefreshDisplay();
    GameEvent_LevelClearData::Listen({this, [this](const std::string& cleared) {
                                          if (cleared != MLevelID ||
                                              currentStatus != ItemLevelStaus::IN_PROGRESS)
                                              return;
                                          currentStatus = ItemLevelStaus::NORMAL;
                                          RefreshDisplay();
                                      }});
}
void Component_LevelMeter::OnDestroy() {
    if (m_progressMeter) m_progressMeter->DetachProgressBar();
}

/// The first thing in its loot names the level.
void Component_LevelMeter::FindLevel() {
    const std::string& id = m_drawnObject->Definition->AdsLootID;
    Ptr<LootAdsDefinition> group = LootAdsDefinition::Find(id);
    if (!group) return LogError("不存在该 掉落组ID " + id + " 道具:" + m_drawnObject->Definition->PrefabName);
    if (group->ItemID.empty()) return;
    MLevelID = group->ItemID.front();
    if (NecessaryLevelData::Of(MLevelID).EverCompleted()) currentStatus = ItemLevelStaus::NORMAL;
}

std::string Component_LevelMeter::TimerId() const {
    return m_drawnObject->Definition->PrefabName + "_" + std::to_string(m_drawnObject->Guid());
}

void Component_LevelMeter::StartTimer() {
    ITimerService& timers = ZoServices::GetTimerService();
    Shared<TimerData> timer = timers.GetTimer(TimerId());
    if (!timer) {
        const auto& span = m_drawnObject->Definition->ExtraTime;
        if (!span) return;  // it stays for good
        timer = timers.GetTimerDataByTimerId(TimerId(), span->Random());
    }
    timeRemaining = timer->RemainingTime;
    timeDuration = timer->Duration;
    if (timer->Status == EnumTimerStatus::EXPIRED)
        Expire();
    else if (!timers.HasListener(TimerId()))
        timers.AddListener(TimerId(), {this, &Component_LevelMeter::OnTimer});
}
void Component_LevelMeter::OnTimer(std::string, double duration, double remaining, EnumTimerStatus status) {
    timeDuration = duration;
    timeRemaining = remaining;
    if (status == EnumTimerStatus::EXPIRED) Expire();
}
void Component_LevelMeter::StopTimer() {
    ZoServices::GetTimerService().StopTimer(TimerId());
}

void Component_LevelMeter::Debug_SetTimeRemaining(double seconds) {
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(TimerId());
    if (timer && timer->RemainingTime > seconds) timer->SpeedUpValue(timer->RemainingTime - seconds);
}

void Component_LevelMeter::Expire() {
    if (invalid || Game::S().IsChangingScenes) return;
    invalid = true;
    DeathReasonID reason = DeathReasonID::LifeTimedOut;
    Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(m_drawnObject->Definition->ExtraLootID);
    if (currentStatus == ItemLevelStaus::COMPLETE && loot) {
        DrawnObject::CreateAtPointAndSwoopToFreeCell(*loot, m_drawnObject->Position2D());
        reason = DeathReasonID::ReachedTarget;
    }
    StopTimer();
    m_drawnObject->TrySetToSetToDying(reason);
}

// ---- What it tells ----

void Component_LevelMeter::RefreshDisplay() {
    auto view = m_progressMeter && m_progressMeter->ProgressBar
                    ? m_progressMeter->ProgressBar->GetComponentInChildren<Component_LevelMeterUI>(true)
                    : nullptr;
    if (!view) return;
    bool isLocked = currentStatus == ItemLevelStaus::LOCKED;
    const NecessaryLevelData* level = NecessaryLevelData::S().NecessaryLevelDataDictionary.Find(MLevelID);
    Show(view->Lock, isLocked);
    Show(view->StarContainer, !isLocked && level);
    SetText(view->LevelName, isLocked ? "" : level ? Localization::Get(level->M_LocKey_OnMap) : "Unknown");
    SetText(view->StatueLabel,
            Localization::Get("Script/HomeStageLabel_" + std::to_string(int(currentStatus) + 1)));
    if (level) view->SetLevelStar(level->DisplayStars());
}

void Component_LevelMeter::Click() {
    if (!TapSwitchesPanels(m_drawnObject)) return;
    _visible = !_visible;
    if (m_progressMeter) Show(m_progressMeter->ProgressBar, _visible);
}

void Component_LevelMeter::OnClick() {
    switch (currentStatus) {
        case ItemLevelStaus::LOCKED: return AskToOpen();
        case ItemLevelStaus::COMPLETE: return Expire();
        case ItemLevelStaus::NORMAL:
        case ItemLevelStaus::IN_PROGRESS:
            return PopupManager::Show(Make<LevelInfoDefinition>(MLevelID, m_drawnObject->Guid(), 0));
    }
}

void Component_LevelMeter::AskToOpen() {
    m_drawnObject->Deselect();
    auto open = [this] {
        currentStatus = ItemLevelStaus::NORMAL;
        RefreshDisplay();
    };
    using Offer = BringHomeFromEventDefinition;
    auto offer = Make<Offer>(m_drawnObject->OriginalDefinition, nullptr, m_drawnObject->Position2D(),
                             Offer::PanelType::OpenItem, Callback<void()>{this, open});
    offer->isOfUse = {this, [this] { return !m_drawnObject->IsDying(); }};
    PopupManager::Show(offer);
}

// ---- With its object's save ----

void Component_LevelMeter::SavePart(SaveData_DrawnObject& record) const {
    SaveData_LevelItem saved;
    saved.MStatus = int(currentStatus);
    saved.MVisible = _visible;
    saved.MLevelID = MLevelID;
    record.MLevelItem = saved;
}
void Component_LevelMeter::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.MLevelItem) return;
    currentStatus = ItemLevelStaus(record.MLevelItem->MStatus);
    _visible = record.MLevelItem->MVisible;
    MLevelID = record.MLevelItem->MLevelID;
    if (currentStatus == ItemLevelStaus::NORMAL || currentStatus == ItemLevelStaus::IN_PROGRESS)
        currentStatus =
            Level::LevelSaveFileExists(MLevelID) ? ItemLevelStaus::IN_PROGRESS : ItemLevelStaus::NORMAL;
}
