#pragma once
#include <optional>

#include "engine/core/Component.h"
#include "engine/motion/Tweens.h"
#include "foundation/Timer.h"

/// How something moves while nothing else happens to it: a slow bob, sway or spin, and a pulse. Templates set
/// the amounts and times; 0 disables a motion.
class IdleAnimTween : public Component {
public:
    static constexpr const char* k_name = "BaseAnimTween";  // name of its motions

    virtual void StartAnim() = 0;
    virtual void StopAnim() = 0;
    void EnableAnim() {
        m_enabled = true;
        SetUpdating(true);
    }
    void DisableAnim();

    float m_randomAnimDelayMax = 0;          // maximum random delay in seconds
    float m_TweenPosX = 0, m_TweenPosY = 0;  // the bob's distance
    float m_animTimePos = 0;                 // seconds per leg
    Ease m_PosEase = Ease::InOutQuad;
    float m_TweenRot = 0;  // degrees around z
    float m_animTimeRot = 0;
    TweenLoop m_RotLoop = TweenLoop::PingPong;  // as a loop it spins evenly
    Ease m_RotEase = Ease::InOutQuad;
    float m_TweenScale = 0;  // as a factor
    float m_animTimeScale = 0;
    bool m_pullOverallMovementScaleFactorFromRoot = false;  // larger things bob farther

    static void Describe(Fields<IdleAnimTween>& fields);

protected:
    void StartTweens(Ref<Node> moved, Ref<Node> turned, float positionFactor);
    /// The range in which the bob moves a node that rests there.
    UberBounds BoundsAround(Vector2 place) const;
    void ResetDelay() {
        if (m_delayTimer) m_delayTimer->Reset();
    }

    bool m_enabled = true;
    std::optional<Timer> m_delayTimer;
};
