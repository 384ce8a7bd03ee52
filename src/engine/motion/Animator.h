#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/motion/AnimationClip.h"

/// Plays the clips of a template, one at a time:
///
///     "Animator": {"start": "Idle", "clips": [{"name": "Idle", "loop": true, "tracks": [{"node": "Body",
///         "position": [{"at": 0, "value": [0, 0], "ease": "InOutQuad"}, {"at": 0.5, "value": [0, 10]}]}],
///         "events": [{"at": 0.5, "call": [".:OnTop"]}]}]}
class Animator : public Component {
public:
    void OnEnable() override;
    void Update() override;
    void OnDestroy() override;

    /// From its beginning. An unknown clip is reported and changes nothing.
    void Play(std::string_view clip);
    /// Plays the clip with that trigger.
    void Trigger(std::string_view trigger);
    /// Advances by that many seconds at once, ignoring the speed.
    void Advance(float seconds);

    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = speed; }
    bool IsPlaying() const { return m_current >= 0; }
    /// Completes when the current clip has ended or been replaced.
    Task<> Ended() const;

    static void Describe(Fields<Animator>& fields);

private:
    void Begin(int clip);

    std::vector<AnimationClip> m_clips;
    std::string m_start;  // the clip to play when switched on; may be empty
    float m_speed = 1;
    int m_current = -1;
    float m_time = 0;
    float m_told = -1;      // events up to this moment have been called
    uint32_t m_played = 0;  // number of clips started
    TaskSource<> m_end;
};
