#pragma once
#include <optional>

#include "engine/core/Component.h"
#include "engine/motion/Tweens.h"
#include "foundation/Timer.h"

/// How something moves as long as nothing else happens to it: a slow bob, sway or spin, and a pulse. The
/// amounts and times stand in the templates; an amount of 0 leaves that motion out.
class IdleAnimTween : public Component {
public:
    static constexpr const char* k_name = "BaseAnimTween";  // of its motions

    virtual void StartAnim() = 0;
    virtual void StopAnim() = 0;
    void EnableAnim() {
        m_enabled = true;
        SetUpdating(true);
    }
    void DisableAnim();

    float m_randomAnimDelayMax = 0;          // seconds before it begins
    float m_TweenPosX = 0, m_TweenPosY = 0;  // the way of the bob
    float m_animTimePos = 0;                 // seconds of one leg
    Ease m_PosEase = Ease::InOutQuad;
    float m_TweenRot = 0;  // degrees about z
    float m_animTimeRot = 0;
    TweenLoop m_RotLoop = TweenLoop::PingPong;  // a loop spins evenly
    Ease m_RotEase = Ease::InOutQuad;
    float m_TweenScale = 0;  // a factor
    float m_animTimeScale = 0;
    bool m_pullOverallMovementScaleFactorFromRoot = false;  // a larger thing bobs farther

    static void Describe(Fields<IdleAnimTween>& fields);

protected:
    void StartTweens(Ref<Node> moved, Ref<Node> turned, float positionFactor);
    /// Where the bob takes a node that rests there.
    UberBounds BoundsAround(Vector2 place) const;
    void ResetDelay() {
        if (m_delayTimer) m_delayTimer->Reset();
    }

    bool m_enabled = true;
    std::optional<Timer> m_delayTimer;
};
