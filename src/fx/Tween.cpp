#include "fx/Tween.h"

#include "board/camera/CameraManager.h"
#include "engine/motion/Tweens.h"

void Tween::ShakeCamera_LandKilled() {
    if (Ref<CameraManager> camera = CameraManager::Instance())
        Tweens::Start(
            camera->GetNode(),
            {.kind = TweenKind::ShakePosition, .isLocal = false, .seconds = 1, .x = 0.05f, .y = 0.05f});
}
