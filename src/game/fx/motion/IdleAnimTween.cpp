#include "fx/motion/IdleAnimTween.h"

#include <algorithm>

#include "fx/motion/Tween.h"

void IdleAnimTween::Describe(Fields<IdleAnimTween>& fields) {
    fields.Add<&IdleAnimTween::m_randomAnimDelayMax>()
        .Add<&IdleAnimTween::m_TweenPosX>()
        .Add<&IdleAnimTween::m_TweenPosY>()
        .Add<&IdleAnimTween::m_animTimePos>()
        .Add<&IdleAnimTween::m_PosEase>()
        .Add<&IdleAnimTween::m_TweenRot>()
        .Add<&IdleAnimTween::m_animTimeRot>()
        .Add<&IdleAnimTween::m_RotLoop>()
        .Add<&IdleAnimTween::m_RotEase>()
        .Add<&IdleAnimTween::m_TweenScale>()
        .Add<&IdleAnimTween::m_animTimeScale>()
        .Add<&IdleAnimTween::m_pullOverallMovementScaleFactorFromRoot>();
}

void IdleAnimTween::DisableAnim() {
    if (m_enabled) StopAnim();
    m_enabled = false;
}

void IdleAnimTween::StartTweens(Ref<Node> moved, Ref<Node> turned, float positionFactor) {
    if (m_TweenPosX != 0 || m_TweenPosY != 0)
        Tween::MoveBy(moved, k_name, m_animTimePos, positionFactor * m_TweenPosX,
                      positionFactor * m_TweenPosY, TweenLoop::PingPong, m_PosEase);
    if (m_TweenRot != 0)
        Tween::RotateBy(turned, k_name, m_animTimeRot, m_TweenRot, m_RotLoop,
                        m_RotLoop == TweenLoop::Loop ? Ease::Linear : m_RotEase);
    if (m_TweenScale != 0)
        Tween::ScaleBy(turned, k_name, m_animTimeScale, m_TweenScale, TweenLoop::PingPong, Ease::InOutQuad);
}

UberBounds IdleAnimTween::BoundsAround(Vector2 place) const {
    return {.Left = place.x + std::min(m_TweenPosX, 0.f),
            .Right = place.x + std::max(m_TweenPosX, 0.f),
            .Bottom = place.y + std::min(m_TweenPosY, 0.f),
            .Top = place.y + std::max(m_TweenPosY, 0.f)};
}
