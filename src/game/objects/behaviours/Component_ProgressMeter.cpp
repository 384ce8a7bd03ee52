#include "objects/behaviours/Component_ProgressMeter.h"

#include <algorithm>
#include <utility>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "fx/RoomOverBoard.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"

namespace {
struct Meters {
    std::vector<Ref<Component_ProgressMeter>> all;
};
}  // namespace

const std::vector<Ref<Component_ProgressMeter>>& Component_ProgressMeter::All() {
    return Static<Meters>().all;
}
void Component_ProgressMeter::OnEnable() {
    Static<Meters>().all.push_back(this);
}
void Component_ProgressMeter::OnDisable() {
    std::erase(Static<Meters>().all, Ref<Component_ProgressMeter>(this));
}

void Component_ProgressMeter::Init(Ref<Node> positionObject, const std::string& panelPrefab,
                                   float verticalDisplacement, bool searchForLabel, bool overWorld) {
    Ptr<Template> prefab = PrefabDB::GetPrefab(panelPrefab);
    if (Ref<Node> panel = prefab ? prefab->CreateInactive() : nullptr)
        Init(positionObject, panel, verticalDisplacement, searchForLabel, overWorld);
}

void Component_ProgressMeter::Init(Ref<Node> positionObject, Ref<Node> panel, float verticalDisplacement,
                                   bool searchForLabel, bool overWorld) {
    m_positionRelativeTo = positionObject;
    ProgressBar = panel;
    m_verticalDisplacement = verticalDisplacement;
    panel->SetParent(overWorld ? Board::InWorldUIRoot() : Board::InWorldUIRootFlyingShadow(), false);
    panel->SetLocalPosition({});
    panel->SetLocalRotation({});
    panel->SetLocalScale(k_NGUItoWorldProgressMeterScale);
    panel->SetActive(true);
    ProgressBarSlider = panel->GetComponentInChildren<UiProgressBar>();
    if (searchForLabel) OptionalLabel = panel->GetComponentInChildren<UiLabel>();
    if (panel->GetComponentInChildren<UiLabel>()) m_words = panel->GetComponent<UiWidget>();
    m_lastPosition = {1e9f, 0, 0};
    LateUpdate();
    FollowBusyMode();
}

void Component_ProgressMeter::FollowBusyMode() {
    const Callback<void(bool)> listener{this, &Component_ProgressMeter::HideWhileBusy};
    if (m_object) m_object->busyMode.Unsubscribe(listener);  // the panel used to hang over another one
    m_object = m_positionRelativeTo->GetComponentInChildren<DrawnObject>();
    if (m_object) m_object->busyMode.Subscribe(listener);
}
/// It is intended that this also opens a panel that was closed before, once its object is no longer busy.
void Component_ProgressMeter::HideWhileBusy(bool isBusy) {
    Show(ProgressBar, !isBusy);
}

void Component_ProgressMeter::DetachProgressBar() {
    Destroy(ProgressBar);
    Destroy(Ref<Component>(this));
}
void Component_ProgressMeter::Detach() {
    ProgressBar = nullptr;
    Destroy(Ref<Component>(this));
}
void Component_ProgressMeter::OnDestroy() {
    if (ProgressBar && ProgressBar != GetNode()) Destroy(ProgressBar);  // destroyed together with its owner
}

// ---- The frame ----

void Component_ProgressMeter::Update() {
    if (m_callback && ProgressBar && ProgressBarSlider) m_callback(ProgressBarSlider, OptionalLabel);
}

void Component_ProgressMeter::LateUpdate() {
    if (!ProgressBar || !m_positionRelativeTo) return Destroy(Ref<Component>(this));
    Vector3 place = m_positionRelativeTo->Position() +
                    Vector3{0, m_verticalDisplacement + k_heightAboveTarget, k_meterZAddition};
    FadeUnread();
    if (place != m_lastPosition) {
        ProgressBar->SetPosition(place);
        m_lastPosition = place;
        m_isAtRest = false;
    } else if (!std::exchange(m_isAtRest, true)) {
        HangClear();
    }
}

Vector2 Component_ProgressMeter::WayToCell() const {
    bool isOnItsWay =
        m_object && m_object->State() == MatchStateID::SwoopingToCell && m_object->TargetFootprint();
    return isOnItsWay ? m_object->TargetFootprint().Center - m_object->Position2D() : Vector2();
}

/// Later ones hang higher.
void Component_ProgressMeter::HangClear() {
    constexpr float k_highest = 1.5f;
    if (!m_words || !ProgressBar->IsActiveSelf()) return;
    const Rect own = RoomOverBoard::PlaceOf(ProgressBar);
    Rect room = RoomOverBoard::Beyond(RoomOverBoard::TakenByPanels(ProgressBar), own, true);
    ProgressBar->SetPosition(m_lastPosition + Vector3{0, std::min(room.y - own.y, k_highest), 0});
}

void Component_ProgressMeter::FadeUnread() {
    constexpr float k_height = 64 * k_NGUItoWorldProgressMeterScale.y;  // height of the words, in the world
    constexpr float k_readable = 10, k_gone = 8;                        // pixels
    Ref<CameraManager> camera = m_words ? CameraManager::Instance() : nullptr;
    if (!camera) return;
    float height = k_height / camera->ScreenLengthToWorldLength(1);
    float alpha = std::clamp((height - k_gone) / (k_readable - k_gone), 0.f, 1.f);

    // Otherwise scraps of them would show behind tags and tabs.
    constexpr float k_fade = 0.2f;
    Rect free = RoomOverBoard::ViewWithin(*camera->GetCamera(), RoomOverBoard::k_tagsAndTabs),
         words = m_words->LocalRect();
    Vector3 low = ProgressBar->ToWorld({words.x, words.y}),
            high = ProgressBar->ToWorld({words.x + words.width, words.y + words.height});
    float hidden = std::max({free.x - low.x, high.x - free.x - free.width, high.y - free.y - free.height});
    m_words->SetAlpha(alpha * std::clamp(1 - hidden / k_fade, 0.f, 1.f));
}

void Component_ProgressMeter::ForceUpdate() {
    Update();
    LateUpdate();
}
bool Component_ProgressMeter::Toggle() {
    if (!ProgressBar) return false;
    ProgressBar->SetActive(!ProgressBar->IsActiveSelf());
    return ProgressBar->IsActiveSelf();
}

// ---- Its button ----

void Component_ProgressMeter::TryInitSpeedUpButton(Callback<void()> action) {
    m_speedUpComponent =
        ProgressBar ? ProgressBar->GetComponentInChildren<Component_SpeedUpButton>(true) : nullptr;
    if (!m_speedUpComponent)
        return ReportFault(
            "Calling Init for a speed up button on a progress meter that doesn't have a speed up button.");
    m_Event_SpeedUpButtonClicked = std::move(action);
    m_speedUpComponent->Init(this);
    Show(Ref<Component>(m_speedUpComponent),
         AlwaysShowSpeedUpBtn || ZoSaveLoad::HasGameData(Globals::k_homeLevelID));
}

void Component_ProgressMeter::ActivateSpeedUp() {
    if (!m_speedUpComponent) return ReportFault("Could not find the speed up button when trying to hide it.");
    Show(Ref<Component>(m_speedUpComponent), false);
}

void Component_SpeedUpButton::Start() {
    GetNode()->SetActive(!FablecrestAppConfig::MANUAL_WAKE_SLEEP_ENABLED());
}
void Component_SpeedUpButton::Clicked() {
    if (!m_progressMeter) return ReportFault("Component_SpeedUpButton didn't have m_progressMeter set.");
    m_progressMeter->SpeedUpButtonClicked();
}
void Component_SpeedUpButton::Describe(Fields<Component_SpeedUpButton>& fields) {
    fields.Handler<&Component_SpeedUpButton::Clicked>();
}
