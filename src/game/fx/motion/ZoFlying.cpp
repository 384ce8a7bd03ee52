#include "fx/motion/ZoFlying.h"

#include "fx/motion/TweenExtensions.h"

void ZoFlying::Describe(Fields<ZoFlying>& fields) {
    fields.Add<&ZoFlying::displacementY>()
        .Add<&ZoFlying::animationDuration>()
        .Add<&ZoFlying::animationDelayRange>();
}

void ZoFlying::Init(float displacementY, float animationDuration, RangeF animationDelayRange) {
    this->displacementY = displacementY;
    this->animationDuration = animationDuration;
    this->animationDelayRange = animationDelayRange;
}

void ZoFlying::StartFlying() {
    StopFlying();  // only one loop at a time
    SetEnabled(true);
    FlyingLoop().Forget();
}

void ZoFlying::StopFlying() {
    SetEnabled(false);
}

Task<> ZoFlying::FlyingLoop() {
    CancelToken whileOn = WhileOn();
    while (true) {
        // Without a delay, don't use up a random number of the game's.
        co_await Delay(animationDelayRange.Max > 0 ? animationDelayRange.Random() : 0, whileOn);
        if (!m_bob.IsRunning()) {
            m_isUp = false;
            m_bob = Tweens::Start(GetNode(), {.kind = TweenKind::MoveBy,
                                              .seconds = animationDuration,
                                              .y = displacementY,
                                              .ease = Ease::InOutQuad,
                                              .loop = TweenLoop::PingPong,
                                              .onComplete = {this, &ZoFlying::LegEnded}});
        }
        co_await TweenExtensions::Wait(m_bob, whileOn);
    }
}

void ZoFlying::LegEnded() {
    m_isUp = !m_isUp;
    if (!m_isUp && !IsEnabled()) m_bob.Stop();
}
