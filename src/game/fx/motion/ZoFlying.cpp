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
    SetEnabled(true);
    StopRoutine("FlyingLoop");
    StartRoutine(FlyingLoop(), "FlyingLoop");
}

void ZoFlying::StopFlying() {
    SetEnabled(false);
    StopRoutine("FlyingLoop");
}

Routine ZoFlying::FlyingLoop() {
    while (IsEnabled()) {
        // Without a delay, the game's luck isn't asked.
        co_yield Seconds{animationDelayRange.Max > 0 ? animationDelayRange.Random() : 0};
        if (!m_bob.IsRunning()) {
            m_isUp = false;
            m_bob = Tweens::Start(GetNode(), {.kind = TweenKind::MoveBy,
                                              .seconds = animationDuration,
                                              .y = displacementY,
                                              .ease = Ease::InOutQuad,
                                              .loop = TweenLoop::PingPong,
                                              .onComplete = {this, &ZoFlying::LegEnded}});
        }
        co_yield TweenExtensions::Wait(m_bob);
    }
}

void ZoFlying::LegEnded() {
    m_isUp = !m_isUp;
    if (!m_isUp && !IsEnabled()) m_bob.Stop();
}
