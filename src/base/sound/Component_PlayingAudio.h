#pragma once
#include "engine/audio/AudioSource.h"
#include "engine/core/Enum.h"
#include "foundation/Timer.h"

ENUM(AudioStateID, NotStarted, PlayingNormally, Paused, FadingIn, FadingOut, Finished)

/// A playing sound: once, in a loop, or as the music. It fades between silence and its baseline, its intended
/// volume. Except for music, it ends when its node is switched off.
class Component_PlayingAudio : public Component {
public:
    static constexpr int k_NONE = -1, k_MUSIC = -2;  // used instead of a loop's id

    void Awake() override;
    void Update() override;
    void OnDisable() override;
    void OnDestroy() override;

    void Init(Ptr<SoundClip> clip, float percentOfBaselineVolume);
    void InitLoop(Ptr<SoundClip> clip, int clipLoopID);
    void InitMusic(Ptr<SoundClip> clip, float volume, float delay, bool fadeIn, float fadeInTime);

    AudioStateID State() const { return m_state; }
    int LoopID() const { return m_clipLoopID; }
    float Baseline() const { return m_baselineVolume; }
    Ref<AudioSource> Source() const { return m_source; }

    void SetCurrentVolume(float volume, bool makeThisNewBaselineVolume);
    void SetBaseVolume(float volume) { m_baselineVolume = volume > 0 ? volume : 0; }
    /// Back to the baseline at once.
    void ResetVolume() { SetCurrentVolume(m_baselineVolume, false); }
    void FadeIn(float seconds, bool forceToNoVolumeFirst);
    /// If the sound is silent, or already fading out, the fade ends at once.
    void FadeOut(float seconds, float percentOfBaselineVolumeToFadeTo = 0, bool pauseAfterFade = false);
    void FadeToSoft(float seconds) { FadeOut(seconds, 0.25f); }
    void Pause(bool fadeOut);  // given; nothing in the game uses it
    void UnPause(bool fadeIn);
    void KillAudioManually();

private:
    void Begin(Ptr<SoundClip> clip, float percentOfBaselineVolume);
    void BeginFade(AudioStateID state, float seconds, float target);
    void EndFadeOut();

    Ref<AudioSource> m_source;
    AudioStateID m_state = AudioStateID::NotStarted;
    int m_clipLoopID = k_NONE;
    float m_baselineVolume = 0;
    float m_secondsLeft = 0;  // for a sound that plays once
    Timer m_fadeTimer;
    float m_fadeFromVolume = 0, m_fadeToVolume = 0;
    bool m_fadeToPause = false;
};
