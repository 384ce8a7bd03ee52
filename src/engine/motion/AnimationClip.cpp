#include "engine/motion/AnimationClip.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/motion/Animatable.h"

namespace {
/// The last key reached, or the first one.
template <class T>
const AnimationKey<T>* KeyAt(const std::vector<AnimationKey<T>>& keys, float time) {
    const AnimationKey<T>* key = &keys.front();
    for (const AnimationKey<T>& each : keys)
        if (each.at <= time) key = &each;
    return key;
}

template <class T>
T Blended(const std::vector<AnimationKey<T>>& keys, float time) {
    const AnimationKey<T>& key = *KeyAt(keys, time);
    if (&key == &keys.back() || time <= key.at) return key.value;
    const AnimationKey<T>& next = *(&key + 1);
    return key.value + (next.value - key.value) * Eased(key.ease, (time - key.at) / (next.at - key.at));
}
}  // namespace

void AnimationTrack::Apply(float time) const {
    if (!node) return;
    if (!position.empty()) node->SetLocalPosition(Vector3(Blended(position, time), node->LocalPosition().z));
    if (!scale.empty()) node->SetLocalScale(Vector3(Blended(scale, time), node->LocalScale().z));
    if (!rotation.empty()) node->SetLocalAngles(Blended(rotation, time));
    if (!alpha.empty() || !sprite.empty())
        if (Ref<Animatable> shown = node->GetComponent<Animatable>()) {
            if (!alpha.empty()) shown->SetAlpha(Blended(alpha, time));
            if (!sprite.empty()) shown->SetSprite(KeyAt(sprite, time)->value);
        }
    if (!visible.empty()) node->SetActive(KeyAt(visible, time)->value);
}

float AnimationTrack::Length() const {
    float length = 0;
    auto include = [&](auto&... keys) {
        ((length = keys.empty() ? length : std::max(length, keys.back().at)), ...);
    };
    include(position, scale, rotation, alpha, sprite, visible);
    return length;
}

float AnimationClip::Length() const {
    if (seconds > 0) return seconds;
    float length = 0;
    for (const AnimationTrack& track : tracks) length = std::max(length, track.Length());
    for (const AnimationEvent& event : events) length = std::max(length, event.at);
    return length;
}

void AnimationTrack::Describe(Fields<AnimationTrack>& fields) {
    fields.Add<&AnimationTrack::node>()
        .Add<&AnimationTrack::position>()
        .Add<&AnimationTrack::scale>()
        .Add<&AnimationTrack::rotation>()
        .Add<&AnimationTrack::alpha>()
        .Add<&AnimationTrack::sprite>()
        .Add<&AnimationTrack::visible>();
}
void AnimationEvent::Describe(Fields<AnimationEvent>& fields) {
    fields.Add<&AnimationEvent::at>().Add<&AnimationEvent::call>();
}
void AnimationClip::Describe(Fields<AnimationClip>& fields) {
    fields.Add<&AnimationClip::name>()
        .Add<&AnimationClip::trigger>()
        .Add<&AnimationClip::seconds>()
        .Add<&AnimationClip::loop>()
        .Add<&AnimationClip::next>()
        .Add<&AnimationClip::tracks>()
        .Add<&AnimationClip::events>();
}
