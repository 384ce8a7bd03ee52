#pragma once
#include "engine/core/Waits.h"
#include "engine/motion/Tweens.h"

struct TweenExtensions {
    /// Lets a task wait until the tween has ended: `co_await TweenExtensions::Wait(tween)`.
    static Task<> Wait(TweenHandle tween, CancelToken token = {}) {
        while (tween.IsRunning()) co_await NextFrame(token);
    }
};
