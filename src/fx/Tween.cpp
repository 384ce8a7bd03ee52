#include "fx/Tween.h"

#include "board/camera/CameraManager.h"
#include "engine/motion/Tweens.h"
#include "fx/Component_ShakeWatcher.h"

void Tween::ShakeCamera_LandKilled() {
    if (Ref<CameraManager> camera = CameraManager::Instance())
        Tweens::Start(
            camera->GetNode(),
            {.kind = TweenKind::ShakePosition, .isLocal = false, .seconds = 1, .x = 0.05f, .y = 0.05f});
}

void Tween::ShakeCamera_VerticalImpact() {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (camera && camera->ShakeHandler())
        Tweens::Start(camera->ShakeHandler()->GetNode(),
                      {.kind = TweenKind::ShakePosition, .isLocal = false, .seconds = 0.5f, .y = 0.075f});
}
