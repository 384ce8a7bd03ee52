#pragma once
#include "engine/core/Routine.h"
#include "engine/motion/Tweens.h"

struct TweenExtensions {
    /// Lets a routine wait until the tween has ended: `co_yield TweenExtensions::Wait(tween)`.
    static Routine Wait(TweenHandle tween) {
        while (tween.IsRunning()) co_yield NextStep{};
    }
};
