#include "creatures/Component_FirstDragonAnimation.h"

#include <utility>

#include "engine/motion/Animator.h"
#include "fx/sound/AudioManager.h"

void Component_FirstDragonAnimation::Show(Callback<void()> completion) {
    if (GetNode()->IsActiveSelf()) return;
    callback = std::move(completion);
    GetNode()->SetActive(true);
    if (animator) animator->Play("Hatch");
    AudioManager::Play("SFX_Celebrate_FirstDragon_AnimationAudio");
}

void Component_FirstDragonAnimation::OnAnimationOver() {
    GetNode()->SetActive(false);
    if (auto completion = std::exchange(callback, {})) completion();
}

void Component_FirstDragonAnimation::Describe(Fields<Component_FirstDragonAnimation>& fields) {
    using T = Component_FirstDragonAnimation;
    fields.Require<&T::animator>().Handler<&T::OnAnimationOver>();
}
