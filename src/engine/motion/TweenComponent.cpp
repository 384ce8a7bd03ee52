#include "engine/motion/TweenComponent.h"

#include <cmath>

#include "engine/core/Json.h"
#include "engine/core/Time.h"
#include "engine/motion/Animatable.h"

void TweenComponent::Restart() {
    m_elapsed = -delay;
    m_isDone = false;
    Apply(0);
}

void TweenComponent::Update() {
    if (m_isDone) return;
    m_elapsed += Time::Delta();
    if (m_elapsed < 0) return;
    if (loop != TweenLoop::None && seconds > 0)
        m_elapsed = std::fmod(m_elapsed, 2 * seconds);  // a float that grows for days would become too coarse
    float legs = seconds > 0 ? m_elapsed / seconds : 1;
    float time = std::fmod(legs, 1.f);
    if (loop == TweenLoop::None && legs >= 1) {
        time = 1;
        m_isDone = true;
    } else if (loop == TweenLoop::PingPong && std::fmod(legs, 2.f) >= 1) {
        time = 1 - time;
    }
    Apply(Eased(ease, time));
}

void TweenComponent::Describe(Fields<TweenComponent>& fields) {
    fields.Add<&TweenComponent::seconds>()
        .Add<&TweenComponent::delay>()
        .Add<&TweenComponent::loop>()
        .Add<&TweenComponent::ease>();
}

void PositionTween::OnEnable() {
    if (!m_home) m_home = GetNode()->LocalPosition();
    TweenComponent::OnEnable();
}
void PositionTween::Apply(float share) {
    Ref<Node> node = GetNode();
    Vector3 place(from + (to - from) * share, node->LocalPosition().z);
    if (isRelative) place = Vector3(m_home->x + place.x, m_home->y + place.y, place.z);
    node->SetLocalPosition(place);
}
void ScaleTween::Apply(float share) {
    Ref<Node> node = GetNode();
    node->SetLocalScale(Vector3(from + (to - from) * share, node->LocalScale().z));
}
void RotationTween::Apply(float share) {
    Vector3 angles = GetNode()->LocalAngles();
    angles.z = Lerp(from, to, share);
    GetNode()->SetLocalAngles(angles);
}
void AlphaTween::Apply(float share) {
    if (Ref<Animatable> shown = GetComponent<Animatable>()) shown->SetAlpha(Lerp(from, to, share));
}

void PositionTween::Describe(Fields<PositionTween>& fields) {
    fields.Add("relative", &PositionTween::isRelative);
    fields.Add<&PositionTween::from>().Add<&PositionTween::to>().Inherit<TweenComponent>();
}
void ScaleTween::Describe(Fields<ScaleTween>& fields) {
    fields.Add<&ScaleTween::from>().Add<&ScaleTween::to>().Inherit<TweenComponent>();
}
void RotationTween::Describe(Fields<RotationTween>& fields) {
    fields.Add<&RotationTween::from>().Add<&RotationTween::to>().Inherit<TweenComponent>();
}
void AlphaTween::Describe(Fields<AlphaTween>& fields) {
    fields.Add<&AlphaTween::from>().Add<&AlphaTween::to>().Inherit<TweenComponent>();
}
