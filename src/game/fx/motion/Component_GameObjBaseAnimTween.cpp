#include "fx/motion/Component_GameObjBaseAnimTween.h"

#include "engine/core/Time.h"

void Component_GameObjBaseAnimTween::Start() {
    if (m_randomAnimDelayMax > 0) m_delayTimer = Timer(RangeF{0, m_randomAnimDelayMax});
}

void Component_GameObjBaseAnimTween::Update() {
    if (!m_enabled) return SetUpdating(false);
    if (m_delayTimer && m_delayTimer->Going())
        m_delayTimer->Update(Time::Delta());
    else if (!m_animationPlaying)
        StartAnim();
    else
        SetUpdating(false);
}

void Component_GameObjBaseAnimTween::StartAnim() {
    m_animationPlaying = true;
    Ref<Node> node = GetNode();
    StartTweens(node, node, m_pullOverallMovementScaleFactorFromRoot ? node->LocalScale().x : 1);
    ResetDelay();
}

void Component_GameObjBaseAnimTween::StopAnim() {
    m_animationPlaying = false;
    SetUpdating(true);
    Tweens::Stop(GetNode(), k_name);
    ResetDelay();
}
