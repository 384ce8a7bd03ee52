#include "fx/motion/Component_BaseAnimTween.h"

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "fx/motion/Tween.h"
#include "objects/merge/DrawnObject.h"

void Component_BaseAnimTween::Describe(Fields<Component_BaseAnimTween>& fields) {
    fields.Inherit<IdleAnimTween>()
        .Add<&Component_BaseAnimTween::m_owner>()
        .Add<&Component_BaseAnimTween::m_jitterAmount>()
        .Add<&Component_BaseAnimTween::m_jitterDelayRange>();
}

void Component_BaseAnimTween::Awake() {
    m_TweenScale = 0;
    m_delayTimer =
        m_randomAnimDelayMax > 0 ? Timer(RangeF{0, m_randomAnimDelayMax}) : Timer(DefaultDelayTime);
    if (!m_owner) m_owner = GetComponent<DrawnObject>();
    if (m_owner) return;
    std::string where = GetNode()->Name();
    if (Ref<Node> parent = GetNode()->Parent()) where += "[Parent: " + parent->Name() + "]";
    ReportFault("尝试向非DrawnObject物体添加 Component_BaseAnimTween 组件: " + where);
    Destroy(Ref<Component>(this));
}

void Component_BaseAnimTween::Update() {
    if (!m_enabled || !m_owner) return SetUpdating(false);
    if (!IsAnimationStopped()) {
        m_numFramesWithNoAnim = 0;
        if (IsJittering())
            UpdateJitter();
        else if (!Tweens::RestWhileMoving(GetNode(), *this))
            Tweens::RestWhileMoving(m_owner->m_localPositionAnimTarget, *this);
    } else if (m_delayTimer->Going()) {
        m_delayTimer->Update(Time::Delta());
    } else if (++m_numFramesWithNoAnim >= k_replayAnimFrameTimeout) {
        StartAnim();
    }
}

bool Component_BaseAnimTween::IsAnimationStopped() const {
    Ref<Node> body = GetNode(), moved = m_owner->m_localPositionAnimTarget;
    return !IsJittering() && Tweens::Count(body) == 0 && Tweens::Count(moved) == 0 &&
           moved->LocalPosition() == m_owner->m_originalPosition &&
           body->LocalRotation() == m_owner->m_originalRotation &&
           body->LocalScale() == m_owner->m_restingScale;
}

void Component_BaseAnimTween::StartAnim() {
    StartTweens(m_owner->m_localPositionAnimTarget, GetNode(),
                m_pullOverallMovementScaleFactorFromRoot ? m_owner->m_root->LocalScale().x : 1);
    if (m_jitterAmount.x != 0 || m_jitterAmount.y != 0) {
        if (!m_jitterTimer) m_jitterTimer = Timer(RangeF{m_jitterDelayRange.x, m_jitterDelayRange.y});
        m_jitterReady = true;
        SetUpdating(true);
    }
    ResetDelay();
}

void Component_BaseAnimTween::StopAnim() {
    if (!m_owner) return;
    Tweens::Stop(m_owner->m_localPositionAnimTarget, k_name);
    Tweens::Stop(m_owner->m_localPositionAnimTarget, k_jitter);
    Tweens::Stop(GetNode(), k_name);
    m_jitterReady = false;
    ResetDelay();
}

void Component_BaseAnimTween::UpdateJitter() {
    m_jitterTimer->Update(Time::Delta());
    if (m_jitterTimer->Going()) return;
    Tween::ShakePosition(m_owner->m_localPositionAnimTarget, k_jitter, m_jitterAmount.x, m_jitterAmount.y);
    m_jitterTimer->Reset();
}

std::optional<UberBounds> Component_BaseAnimTween::GetMovementBounds() const {
    if (m_owner) return BoundsAround(m_owner->m_originalPosition);
    ReportFault("Trying to get MovementBounds() in a BaseAnimTween that has a null DrawnObject.");
    return {};
}
