#include "engine/audio/AudioSource.h"

#include "engine/audio/SoundFile.h"
#include "engine/core/Time.h"

void AudioSource::Play(Ptr<SoundClip> clip, float delay) {
    Stop();
    m_clip = clip;
    m_due = Time::FrameClock() + delay;
}

void AudioSource::Stop() {
    m_voice.Stop();
    m_sound = nullptr;
    m_clip = nullptr;
    m_file = nullptr;
    m_hasBegun = m_isPaused = false;
}

// Sounds begin at the end of the frame: who starts one sets the source up in the same breath.
void AudioSource::LateUpdate() {
    if (!m_clip || m_isPaused || Time::FrameClock() < m_due || !AudioDevice::IsOpen()) return;
    if (m_hasBegun && m_voice.IsHeard()) return;
    if (m_hasBegun && !m_isLooping) return Stop();
    if (!m_file) m_file = m_clip->ForStart();
    if (!m_sound && m_file) m_sound = m_file->Sound();
    if (!m_sound) return;  // not decoded yet, or never
    m_voice = Voice(*m_sound, m_isLooping, HeardVolume());
    m_hasBegun = true;
}

void AudioSource::Pause() {
    m_isPaused = true;
    m_voice.Pause(true);
}
void AudioSource::Resume() {
    m_isPaused = false;
    m_voice.Pause(false);
}

void AudioSource::SetVolume(float volume) {
    m_volume = volume;
    m_voice.SetVolume(HeardVolume());
}
void AudioSource::SetMuted(bool muted) {
    m_isMuted = muted;
    m_voice.SetVolume(HeardVolume());
}

void AudioSource::Describe(Fields<AudioSource>& fields) {
    fields.Add("volume", &AudioSource::m_volume).Add("loop", &AudioSource::m_isLooping);
}
