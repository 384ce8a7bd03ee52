#include "engine/motion/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace {
constexpr float k_rounding = 1e-5f;  // sums of frame times are slightly off
}

void Animator::OnEnable() {
    if (!m_start.empty()) Play(m_start);
}

void Animator::Update() {
    if (IsPlaying() && m_speed > 0) Advance(Time::Delta() * m_speed);
}

void Animator::OnDestroy() {
    m_end.Cancel();
}

void Animator::Play(std::string_view name) {
    auto clip = std::find_if(m_clips.begin(), m_clips.end(), [&](auto& each) { return each.name == name; });
    if (clip == m_clips.end())
        return LogRepeatedError(GetNode()->Path() + ", Animator: there is no clip " + std::string(name));
    Begin(int(clip - m_clips.begin()));
}

void Animator::Trigger(std::string_view trigger) {
    auto clip =
        std::find_if(m_clips.begin(), m_clips.end(), [&](auto& each) { return each.trigger == trigger; });
    if (clip == m_clips.end() || trigger.empty())
        return LogRepeatedError(GetNode()->Path() + ", Animator: there is no clip with the trigger " +
                                std::string(trigger));
    Begin(int(clip - m_clips.begin()));
}

void Animator::Begin(int clip) {
    m_current = clip;
    m_time = 0;
    m_told = -1;
    ++m_played;
    for (const AnimationTrack& track : m_clips[size_t(clip)].tracks) track.Apply(0);
    TaskSource<> before = std::exchange(m_end, TaskSource<>());
    before.Set();
}

void Animator::Advance(float seconds) {
    if (!IsPlaying()) return;
    const AnimationClip& clip = m_clips[size_t(m_current)];
    float length = clip.Length(), told = m_told;
    m_time += seconds;
    bool isOver = m_time >= length - k_rounding;
    if (isOver) m_time = clip.loop && length > 0 ? std::fmod(std::max(m_time - length, 0.f), length) : length;
    m_told = m_time;
    for (const AnimationTrack& track : clip.tracks) track.Apply(m_time);

    // A handler may play another clip or destroy the node.
    Ref<Animator> self = this;
    uint32_t played = m_played;
    auto tell = [&](float after, float until) {
        for (size_t i = 0; i < clip.events.size(); ++i) {
            if (clip.events[i].at <= after || clip.events[i].at > until) continue;
            clip.events[i].call.Invoke();
            if (!self || m_played != played) return false;
        }
        return true;
    };
    if (!tell(told, isOver ? length : m_time) || !isOver) return;
    if (clip.loop) {
        tell(-1, m_time);
    } else if (!clip.next.empty()) {
        Play(clip.next);
    } else {
        m_current = -1;
        m_end.Set();
    }
}

Task<> Animator::Ended() const {
    if (IsPlaying()) return m_end.GetTask();
    TaskSource<> now;
    now.Set();
    return now.GetTask();
}

void Animator::Describe(Fields<Animator>& fields) {
    fields.Add("clips", &Animator::m_clips).Add("start", &Animator::m_start).Add("speed", &Animator::m_speed);
}
