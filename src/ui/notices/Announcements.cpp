#include "ui/notices/Announcements.h"

#include <algorithm>
#include <map>

#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "level/Level.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/popups/Component_NGUI_IsModal.h"
#include "ui/popups/PopupManager.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
constexpr double k_quiet = 20;      // seconds without anything new
constexpr double k_afterTouch = 5;  // what it began is still to be seen

std::map<AnnouncementID, Announcements::Find>& All() {
    static auto* all = new std::map<AnnouncementID, Announcements::Find>;
    return *all;
}

bool IsPlaying() {
    return Game::InWorld() || ((Game::InAHomeArea() || Game::InAnEventArea()) &&
                               Game::S().CurrentLevel->m_state == LevelStateID::Playing);
}
}  // namespace

void Announcements::Add(AnnouncementID id, Find find) {
    All()[id] = find;
}

void Announcements::SomethingIsNew() {
    if (Exists()) Instance()->WaitFor(k_quiet);
}

bool Announcements::IsSomethingShown() {
    return Component_NGUI_IsModal::IsPlayerBusy() || NGUI_TomeTipDialog::IsAnyShowing() ||
           InLevel_UIEventHandler::IsBannerShown() ||
           (ZoCinematicController::Exists() && ZoCinematicController::Instance()->IsInCinematic());
}

void Announcements::Awake() {
    WaitFor(k_quiet);
    GameEventItemDiscovered::Listen({this, [this](auto) { WaitFor(k_quiet); }});
    GameEventDragonPowerChanged::Listen({this, [this](int, int) { WaitFor(k_quiet); }});
}

void Announcements::WaitFor(double seconds) {
    m_dueAt = std::max(m_dueAt, Time::FrameClock() + seconds);
}

void Announcements::Update() {
    if (!IsPlaying() || IsSomethingShown()) return WaitFor(k_quiet);
    if (Input::IsHeld("MainAction") || !Input::Touches().empty()) return WaitFor(k_afterTouch);
    if (Time::FrameClock() < m_dueAt) return;
    WaitFor(1);
    for (const auto& [id, find] : All()) {
        Shared<ModalDialogDefinition> popup = find();
        if (!popup) continue;
        PopupManager::Show(popup, PopupAdditionMode::ENQUEUE);
        return SetEnabled(false);
    }
}
