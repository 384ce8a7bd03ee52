#include "worldmap/tips/ZoCinematicController.h"

#include "board/camera/CameraManager.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tweens.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/tips/CinematicsData.h"
#include "worldmap/tips/ZoScreenTakeoverAnimation.h"

namespace {
constexpr float k_barSeconds = 0.3f, k_returnSeconds = 1;
}

void ZoCinematicController::Describe(Fields<ZoCinematicController>& fields) {
    using T = ZoCinematicController;
    fields.Add<&T::TopBlackBar>().Add<&T::BottomBlackBar>().Add<&T::HUD>();
    fields.Add<&T::ScreenTakeoverUI>().Add<&T::CinematicTargets>();
    fields.Handler<&T::OnOKClicked>();
}

Ref<Node> ZoCinematicController::Target(const std::string& name) const {
    for (const Ref<Node>& target : CinematicTargets)
        if (target && target->Name() == name) return target;
    LogError("Cannot start cinematic to target: " + name + ", target not found");
    return nullptr;
}

bool ZoCinematicController::TryStartCinematic(const CinematicsData& cinematic, Callback<void()> onComplete) {
    if (_isInCinematicMode) return false;
    LogInfo("Showing Cinematic with id " + cinematic.ID +
            " and screentakeover: " + cinematic.screenTakeoverId + " ");
    if (!cinematic.screenTakeoverId.empty()) {
        if (cinematic.screenTakeoverId == "TutorialMerge")
            ZoAnalyticsHelper::SendFirstStepsEvent("Level_Start_1", "first_merge", "1");
        _onCinematicComplete = onComplete;
        InputManager::S().IsZoomDisabled = true;
        ZoomToSize(cinematic.Zoom, cinematic.TransitionDuration);
        _screenTakeoverAnimation = AddChild(GetNode(), FindTemplate(cinematic.screenTakeoverId));
        if (auto takeover = _screenTakeoverAnimation->GetComponent<ZoScreenTakeoverAnimation>())
            takeover->Init({this, &ZoCinematicController::OnOKClicked});
        if (const Shared<Level>& level = Game::S().CurrentLevel) level->ActivePausers.Add(this);
        Show(ScreenTakeoverUI, true);
        Show(HUD, false);
        return true;
    }

    Vector2 place{cinematic.ScreenPositionX, cinematic.ScreenPositionY};
    if (!cinematic.TargetName.empty()) {
        Ref<Node> target = Target(cinematic.TargetName);
        if (!target) return false;
        place = target->Position();
    } else if (!cinematic.LevelId.empty()) {
        if (auto location = WorldMapManager::GetLocationForLevelID(cinematic.LevelId))
            place = WorldMapManager::GetLocationDefinitionPosition(location);
    }
    _onCinematicComplete = onComplete;
    InputManager::S().IsZoomDisabled = true;
    if (!cinematic.CustomAnimationId.empty()) StartCustomAnimation(cinematic.CustomAnimationId);
    float seconds = cinematic.CinematicDuration;
    return TryStartCinematic({.place = place,
                              .transitionTime = cinematic.TransitionDuration,
                              .zoom = cinematic.Zoom,
                              .onArrival = {this, [=, this] {
                                                if (seconds > 0) EndCinematic(seconds);
                                            }}});
}

bool ZoCinematicController::TryStartCinematic(const Shot& shot) {
    if (std::exchange(_isInCinematicMode, true)) return false;
    Show(TopBlackBar, true);
    Show(BottomBlackBar, true);
    Show(HUD, false);
    Component_ObjectInfoBar::MakeRoomForOthers();
    Tweens::Start(ValueTween{.seconds = k_barSeconds,
                             .onStep = {this, &ZoCinematicController::SlideBars},
                             .ease = Ease::InOutSine});
    if (shot.zoom > 0) ZoomToSize(shot.zoom, shot.transitionTime);
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!shot.place || !camera) return true;
    _placeBefore = camera->Position2D();
    constexpr float k_speed = 0.075f;  // share of the way per 60th of a second
    camera->SwoopTo(shot.place->x, shot.place->y, shot.onArrival,
                    k_speed / std::max(shot.transitionTime, 0.1f));
    return true;
}

void ZoCinematicController::SlideBars(float share) {
    float height = m_barOff + (m_barOn - m_barOff) * share;
    if (TopBlackBar) TopBlackBar->SetLocalPosition({0, height});
    if (BottomBlackBar) BottomBlackBar->SetLocalPosition({0, -height});
}

void ZoCinematicController::EndCinematic(float delay) {
    Tweens::Start(ValueTween{.from = 1,
                             .to = 0,
                             .seconds = k_barSeconds,
                             .onStep = {this, &ZoCinematicController::SlideBars},
                             .delay = delay,
                             .onComplete = {this, &ZoCinematicController::Finish}});
}

void ZoCinematicController::Finish() {
    if (!std::exchange(_isInCinematicMode, false)) return;
    Show(TopBlackBar, false);
    Show(BottomBlackBar, false);
    Show(HUD, true);
    Component_ObjectInfoBar::MakeRoomForOthers();
    InputManager::S().IsZoomDisabled = false;
    auto placeBefore = std::exchange(_placeBefore, std::nullopt);
    if (Game::InLevelOrHome()) {
        ReturnToInitialZoom();
        if (placeBefore && CameraManager::Instance())
            CameraManager::Instance()->SwoopTo(placeBefore->x, placeBefore->y);
    }
    Callback<void()> onComplete = std::exchange(_onCinematicComplete, {});
    if (onComplete) onComplete();
}

void ZoCinematicController::OnOKClicked() {
    if (!_screenTakeoverAnimation) return;
    Destroy(_screenTakeoverAnimation);
    Show(ScreenTakeoverUI, false);
    Show(HUD, true);
    InputManager::S().IsZoomDisabled = false;
    ReturnToInitialZoom();
    Ref<Level> level = Game::S().CurrentLevel;
    if (!level) return;
    level->ActivePausers.Remove(this);
    level->TomeTipFinishedShowing();  // the music waits for the level's opening tip or film
}

void ZoCinematicController::OnDestroy() {
    InputManager::S().IsZoomDisabled = false;
}

// ---- The zoom ----

void ZoCinematicController::Zoom(float zoom, float time, Callback<void()> onComplete) {
    Ref<CameraManager> camera = CameraManager::Instance();
    m_zooming.Stop();  // the last film may still be resetting the view
    m_zooming = Tweens::Start(ValueTween{.from = camera->Zoom(),
                                         .to = zoom,
                                         .seconds = time,
                                         .onStep = {camera, &CameraManager::SetZoom},
                                         .ease = Ease::InOutQuad,
                                         .onComplete = onComplete});
}
void ZoCinematicController::ZoomToSize(float zoom, float time) {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!camera) return;
    if (!camera->playersZoom) camera->playersZoom = camera->Zoom();
    Zoom(zoom < 1 ? camera->Zoom() : zoom, time);
}
void ZoCinematicController::ReturnToInitialZoom() {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!camera || !camera->playersZoom) return;
    Zoom(*camera->playersZoom, k_returnSeconds, {camera, [camera] { camera->playersZoom.reset(); }});
}

// ---- What else happens ----

void ZoCinematicController::StartCustomAnimation(const std::string& id) {
    if (id == "razi_return_to_life") {
        Globals::PlayFireworks(3);
    } else if (id == "gaias_garden_animation") {
        ZoAnalyticsHelper::SendFirstStepsEvent("Level_Start_4", "meet_zomblins", "4");
        AddChild(GetNode(), FindTemplate("Zazuz Izovaz Intro"));
        AudioManager::Play("SFX_Bundle_EnemyLaugh");
    } else if (id == "first_dragon_merge") {
        FirstDragon().Forget();
    }
}

void ZoCinematicController::ShowFirstDragon(Vector2 place) {
    auto celebrate = [this] { StartCustomAnimation("first_dragon_merge"); };
    TryStartCinematic({.place = place, .zoom = 2, .onArrival = {this, celebrate}});
}
Task<> ZoCinematicController::FirstDragon() {
    co_await Delay(1.5, GetDestroyToken());
    EndCinematic(0);
    _placeBefore = std::nullopt;
    InLevel_UIEventHandler::PlayFirstDragonAnimation();
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (auto start = level ? level->Data.StartCameraVars() : std::nullopt; start && CameraManager::Instance())
        CameraManager::Instance()->SwoopTo(start->center.x, start->center.y);
    ZoAnalyticsHelper::SendFirstStepsEvent("Level_Home", "first_dragon", "9");
}
