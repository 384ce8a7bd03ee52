#pragma once
#include "engine/core/Enum.h"

/// How a motion is spread over its time.
ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart,
     InQuint, OutQuint, InOutQuint, InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
     InOutCirc, InBounce, OutBounce, InOutBounce, InBack, OutBack, InOutBack, InElastic, OutElastic,
     InOutElastic, Spring, Punch)

/// The share of the way after a share of the time: from 0 to 1. Only `Punch` ends where it began: it jolts up
/// to about two thirds and wobbles back to 0.
float Eased(Ease ease, float time);
