#include "engine/motion/Register.h"

#include "engine/core/Frame.h"
#include "engine/motion/Tweens.h"

void RegisterMotion() {
    AddToFrame(FrameStep::Tweens, tweens::StepAll);
}
