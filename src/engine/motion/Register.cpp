#include "engine/motion/Register.h"

#include "engine/core/Frame.h"
#include "engine/motion/Animator.h"
#include "engine/motion/TweenComponent.h"

void RegisterMotion() {
    RegisterComponent<PositionTween>();
    RegisterComponent<ScaleTween>();
    RegisterComponent<RotationTween>();
    RegisterComponent<AlphaTween>();
    RegisterComponent<Animator>();
    AddToFrame(FrameStep::Tweens, tweens::StepAll);
}
