#include "objects/farm/MonsterExtension.h"

#include "board/camera/CameraManager.h"
#include "creatures/Monster.h"
#include "creatures/MonsterAnim.h"
#include "engine/core/Waits.h"

namespace {
constexpr float k_zoom = 7, k_zoomSeconds = 0.5f, k_leadSeconds = 0.8f;

/// Gives the camera back to the player, however the walk ends.
struct CameraRelease {
    Ref<CameraManager> camera;
    explicit CameraRelease(Ref<CameraManager> taken) : camera(taken) {}
    CameraRelease(const CameraRelease&) = delete;
    ~CameraRelease() { Now(); }
    void Now() {
        Ref<CameraManager> taken = std::exchange(camera, nullptr);
        if (!taken) return;
        taken->Pause = false;
        taken->ClearFollowTarget();
    }
};
}  // namespace

Task<bool> MonsterExtension::SetFarmingTask(Ref<Monster> dragon, Ref<DrawnObject> land, bool follow) {
    if (!land->CanFarming()) co_return false;
    CancelToken token{Ref<Object>(dragon)};
    Ref<CameraManager> camera = follow ? CameraManager::Instance() : nullptr;
    CameraRelease release(camera);
    float zoom = camera ? camera->Zoom() : k_zoom;
    if (camera) {
        if (zoom < k_zoom && !co_await camera->TweenZoomTo(k_zoom, k_zoomSeconds, token)) co_return false;
        camera->Pause = true;  // otherwise a touch would end it
        camera->SetFollowTarget(dragon, true);
        co_await Delay(k_leadSeconds, token);
    }
    if (!land || !dragon->SetFarming(land)) co_return false;
    auto isOnItsWay = [=] { return dragon->MonsterState == MonsterStateID::WaitFarming; };
    co_await Until({dragon, [=] {
                        return !isOnItsWay() ||
                               dragon->UseState() == BeingSubState_UseObjectStateID::UsingObject;
                    }});
    if (camera && zoom < k_zoom) co_await camera->TweenZoomTo(zoom, k_zoomSeconds, token);
    release.Now();
    if (!dragon || !isOnItsWay() || !land) co_return false;
    MonsterAnim::PlayGoInside(dragon, land);
    co_await Delay(MonsterAnim::k_PlayGoInside_AnimTime, token);
    if (!isOnItsWay() || !land) co_return false;
    dragon->StopFarming();
    co_return true;
}
