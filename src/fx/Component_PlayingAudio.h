#pragma once
#include "engine/audio/AudioSource.h"
#include "engine/core/Enum.h"
#include "foundation/Timer.h"

ENUM(AudioStateID, NotStarted, PlayingNormally, Paused, FadingIn, FadingOut, Finished)

/// One sound that plays: once, in a loop, or as the music. It fades between silence and its baseline, the
/// volume at which it is meant to be heard.
class Component_PlayingAudio : public Component {
public:
    static constexpr int k_NONE = -1, k_MUSIC = -2;  // in place of a loop's id

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

    void Init(Ptr<SoundClip> clip, float percentOfBaselineVolume);
    /// Ends when the node that it belongs to is gone.
    void InitLoop(Ptr<SoundClip> clip, int clipLoopID, Ref<Node> follows);
    void InitMusic(Ptr<SoundClip> clip, float volume, float delay, bool fadeIn, float fadeInTime);

    AudioStateID State() const { return m_state; }
    int LoopID() const { return m_clipLoopID; }
    float Baseline() const { return m_baselineVolume; }
    Ref<AudioSource> Source() const { return m_source; }

    void SetCurrentVolume(float volume, bool makeThisNewBaselineVolume);
    void FadeIn(float seconds, bool forceToNoVolumeFirst);
    void FadeOut(float seconds, float percentOfBaseline, bool pauseAfterFade);
    void FadeToSoft(float seconds) { FadeOut(seconds, 0.25f, false); }
    void Pause(bool fadeOut);
    void UnPause(bool fadeIn);
    void KillAudioManually();

    static void Describe(Fields<Component_PlayingAudio>& fields);

private:
    void Begin(Ptr<SoundClip> clip, float percentOfBaselineVolume);
    void BeginFade(AudioStateID state, float seconds, float target);
    void EndFadeOut();
    void End();

    Ref<AudioSource> m_source;
    AudioStateID m_state = AudioStateID::NotStarted;
    int m_clipLoopID = k_NONE;
    Ref<Node> m_attachedTo;
    float m_masterVolume = 1;  // of the template
    float m_baselineVolume = 0;
    float m_secondsLeft = 0;  // of a sound that plays once
    Timer m_fadeTimer;
    float m_fadeFromVolume = 0, m_fadeToVolume = 0;
    bool m_fadeToPause = false;
};
