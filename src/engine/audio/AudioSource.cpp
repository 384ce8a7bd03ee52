#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundFile.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"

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

// Sounds start at the end of the frame, as sources are still being set up right after the call.
void AudioSource::LateUpdate() {
    if (!m_clip || m_isPaused || Time::FrameClock() < m_due || !AudioDevice::IsOpen()) return;
    if (m_hasBegun && m_voice.IsHeard()) return m_voice.SetBalance(HeardBalance());
    if (m_hasBegun && !m_isLooping) return Stop();
    if (!m_file) m_file = m_clip->ForStart();
    if (m_file) m_sound = m_file->Sound();
    if (!m_sound) return;  // not decoded yet, or unplayable
    m_voice = Voice(*m_sound, m_isLooping, HeardVolume(), HeardBalance());
    m_hasBegun = m_voice.HasBegun();
    if (m_clip->SinksMusic()) m_voice.SinkMusic();
}

Balance AudioSource::HeardBalance() const {
    constexpr float k_lean = 0.4f, k_decibelsBeyond = 12;  // at the view's edge; one view width beyond
    Ref<Camera> camera = m_isInWorld ? Camera::Main() : nullptr;
    Rect view = camera ? camera->View() : Rect();
    if (view.width <= 0) return {};
    Vector3 place = GetNode()->Position();
    float right = (place.x - view.x) / view.width * 2 - 1;  // -1 to 1 within the view
    float x = std::max({view.x - place.x, place.x - view.x - view.width, 0.f});
    float y = std::max({view.y - place.y, place.y - view.y - view.height, 0.f});
    float beyond = std::min(std::hypot(x, y) / view.width, 1.f);
    float volume = std::pow(10.f, -k_decibelsBeyond * beyond / 20);
    return {volume * (1 - k_lean * Clamp01(right)), volume * (1 - k_lean * Clamp01(-right))};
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
