#include "ui/notices/Announcements.h"

#include <algorithm>
#include <map>

#include "ads/ReRir.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "level/Level.h"
#include "popups/PopupManager.h"
#include "ui/Component_NGUI_IsModal.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/WorldMap_UIEventHandler.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
constexpr double k_afterTouch = 5;  // time to see the effects of the last touch

struct Announcement {
    Announcements::Find find;
    double quiet;
};
std::multimap<AnnouncementID, Announcement>& All() {
    static auto* all = new std::multimap<AnnouncementID, Announcement>;
    return *all;
}

bool IsPlaying() {
    return Game::InWorld() || ((Game::InAHomeArea() || Game::InAnEventArea()) &&
                               Game::S().CurrentLevel->m_state == LevelStateID::Playing);
}
/// The map stays usable next to it.
bool IsPlaceShown() {
    return WorldMap_UIEventHandler::Exists() &&
           !WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->ShownLevel().empty();
}
}  // namespace

void Announcements::Add(AnnouncementID id, Find find, double quiet) {
    All().insert({id, {find, quiet}});
}

void Announcements::SomethingIsNew() {
    if (Exists()) Instance()->m_newAt = Time::SeenClock();
}

bool Announcements::IsSomethingShown() {
    return Component_NGUI_IsModal::IsPlayerBusy() || NGUI_TomeTipDialog::IsAnyShowing() ||
           InLevel_UIEventHandler::IsBannerShown() || ReRir::IsPlayingRewardVideo() ||
           (ZoCinematicController::Exists() && ZoCinematicController::Instance()->IsInCinematic());
}

void Announcements::Awake() {
    m_newAt = Time::SeenClock();
    GameEventItemDiscovered::Listen({this, [](auto) { SomethingIsNew(); }});
    GameEventDragonPowerChanged::Listen({this, [](int, int) { SomethingIsNew(); }});
}

void Announcements::Update() {
    double now = Time::SeenClock();
    // The player has chosen a place, and is about to play it.
    if (!IsPlaying() || IsSomethingShown() || (m_touchedAt > 0 && IsPlaceShown())) m_newAt = now;
    if (Input::IsHeld("MainAction") || !Input::Touches().empty()) m_touchedAt = now;
    if (now < m_touchedAt + k_afterTouch || now < m_askedAt + 1) return;
    m_askedAt = now;
    for (const auto& [id, announcement] : All()) {
        if (now < m_newAt + announcement.quiet) continue;
        Shared<ModalDialogDefinition> popup = announcement.find();
        if (!popup) continue;
        popup->IsUnexpected = true;
        PopupManager::Show(popup, PopupAdditionMode::ENQUEUE);
        return SetEnabled(false);
    }
}
