#include "sound/Component_PlayingAudio.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"

namespace {
/// When a sound is first played, it starts once it is decoded: its end must not be cut off.
constexpr float k_longestDelay = 0.1f;
}  // namespace

void Component_PlayingAudio::Awake() {
    m_source = GetComponent<AudioSource>();
}

void Component_PlayingAudio::Begin(Ptr<SoundClip> clip, float percent) {
    SetCurrentVolume(m_source->Volume() * percent * MusicManager::GetMusicMultiple(), true);
    m_source->Play(clip);
    m_state = AudioStateID::PlayingNormally;
}

void Component_PlayingAudio::Init(Ptr<SoundClip> clip, float percentOfBaselineVolume) {
    Begin(clip, percentOfBaselineVolume);
    m_secondsLeft = clip->Length() + k_longestDelay;
}

void Component_PlayingAudio::InitLoop(Ptr<SoundClip> clip, int clipLoopID) {
    m_clipLoopID = clipLoopID;
    m_source->SetLooping(true);
    Begin(clip, 1);
}

void Component_PlayingAudio::InitMusic(Ptr<SoundClip> clip, float volume, float delay, bool fadeIn,
                                       float fadeInTime) {
    m_clipLoopID = k_MUSIC;
    SetCurrentVolume(volume, true);
    m_source->SetLooping(true);
    m_source->Play(clip, delay);
    m_state = AudioStateID::PlayingNormally;
    if (fadeIn) FadeIn(fadeInTime, true);
}

void Component_PlayingAudio::SetCurrentVolume(float volume, bool makeThisNewBaselineVolume) {
    m_source->SetVolume(volume);
    if (makeThisNewBaselineVolume) SetBaseVolume(volume);
}

void Component_PlayingAudio::BeginFade(AudioStateID state, float seconds, float target) {
    m_state = state;
    m_fadeTimer.Set(seconds);
    m_fadeFromVolume = m_source->Volume();
    m_fadeToVolume = target;
}

void Component_PlayingAudio::FadeIn(float seconds, bool forceToNoVolumeFirst) {
    if (m_state == AudioStateID::FadingIn) return;
    if (forceToNoVolumeFirst)
        m_source->SetVolume(0);
    else if (m_source->Volume() == m_baselineVolume)
        return;
    if (m_state == AudioStateID::Paused) {
        m_source->SetVolume(0);
        m_source->Resume();
    }
    if (m_source->Volume() > m_baselineVolume)
        FadeOut(seconds, 1);
    else
        BeginFade(AudioStateID::FadingIn, seconds, m_baselineVolume);
}

void Component_PlayingAudio::FadeOut(float seconds, float percentOfBaseline, bool pauseAfterFade) {
    if (m_state == AudioStateID::NotStarted) return MusicManager::Event_FadeOutComplete();
    bool isOver =
        m_state == AudioStateID::Paused || m_state == AudioStateID::FadingOut || m_source->Volume() <= 0;
    if (isOver) return EndFadeOut();
    m_fadeToPause = pauseAfterFade;
    BeginFade(AudioStateID::FadingOut, seconds, m_baselineVolume * percentOfBaseline);
}

void Component_PlayingAudio::EndFadeOut() {
    // The target may be from an earlier fade: what the player has muted since then stays silent.
    m_source->SetVolume(std::min(m_source->Volume(), m_fadeToVolume));
    if (m_fadeToPause) m_source->Pause();
    m_state = m_fadeToPause ? AudioStateID::Paused : AudioStateID::PlayingNormally;
    MusicManager::Event_FadeOutComplete();
}

void Component_PlayingAudio::Pause(bool fadeOut) {
    if (fadeOut) return FadeOut(1, 0, true);
    m_source->Pause();
    m_state = AudioStateID::Paused;
}

void Component_PlayingAudio::UnPause(bool fadeIn) {
    if (fadeIn) FadeIn(1, false);
    m_source->Resume();
    if (m_state == AudioStateID::Paused) m_state = AudioStateID::PlayingNormally;
}

// Sounds follow the real clock, whatever the game's own does.
void Component_PlayingAudio::Update() {
    if (m_state == AudioStateID::FadingIn || m_state == AudioStateID::FadingOut) {
        m_fadeTimer.Update(Time::UnscaledDelta());
        float share = m_fadeTimer.Going() ? m_fadeTimer.PercentElapsed() : 1;
        m_source->SetVolume(m_fadeFromVolume + share * (m_fadeToVolume - m_fadeFromVolume));
        if (share >= 1 && m_state == AudioStateID::FadingOut)
            EndFadeOut();
        else if (share >= 1)
            m_state = AudioStateID::PlayingNormally;
    }
    // Other sounds end soon, but players who want silence shouldn't have to wait for a loop.
    if (m_clipLoopID > 0 && !AudioManager::S().IsSoundOn) return KillAudioManually();
    bool playsOnce = m_clipLoopID == k_NONE && m_state != AudioStateID::NotStarted;
    if (playsOnce && (m_secondsLeft -= Time::UnscaledDelta()) <= 0 && !(m_source && m_source->IsHeard()))
        KillAudioManually();
}

void Component_PlayingAudio::KillAudioManually() {
    m_state = AudioStateID::Finished;
    if (m_source) m_source->Stop();
    if (m_clipLoopID == k_MUSIC) return;
    if (!m_source)
        ReportFault(
            "AudioManager is trying to destroy an audio clip that is null. Perhaps something else destroyed "
            "it first?");
    Destroy(GetNode());
}

void Component_PlayingAudio::OnDisable() {
    if (m_clipLoopID != k_MUSIC) Destroy(GetNode());
}

void Component_PlayingAudio::OnDestroy() {
    if (m_state != AudioStateID::NotStarted && m_clipLoopID != k_MUSIC) AudioManager::AudioStopped(*this);
}
