#pragma once
#include <utility>

#include "engine/audio/AudioDevice.h"
#include "engine/audio/SoundClip.h"
#include "engine/core/Component.h"

/// Plays one sound at a time, which fades out if this is switched off or destroyed.
class AudioSource : public Component {
public:
    void LateUpdate() override;
    void OnDisable() override {
        std::exchange(m_voice, {}).FadeOut(m_sound);
        Stop();
    }

    /// Ends the current sound, and begins this one after a delay in seconds of the frame clock. None and
    /// missing clips are silent.
    void Play(Ptr<SoundClip> clip, float delay = 0);
    void Stop();
    bool IsHeard() const { return m_voice.IsHeard(); }
    void Pause();
    void Resume();

    /// Also applies to the current sound. 0 to 1; larger values aren't louder.
    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    /// The sound continues silently.
    bool IsMuted() const { return m_isMuted; }
    void SetMuted(bool muted);
    /// Switching it on takes effect at once, switching it off with the next sound.
    void SetLooping(bool looping) { m_isLooping = looping; }

    /// Heard from its node's place: it is panned to that side of the main camera's view, and softer beyond
    /// it. Otherwise it is equally loud everywhere.
    void SetInWorld(bool isInWorld) { m_isInWorld = isInWorld; }
    Balance HeardBalance() const;

    static void Describe(Fields<AudioSource>& fields);

private:
    float HeardVolume() const { return m_isMuted ? 0 : m_volume; }

    float m_volume = 1;
    bool m_isLooping = false, m_isMuted = false, m_isPaused = false, m_isInWorld = false;
    Ptr<SoundClip> m_clip;  // until it has ended
    Ptr<SoundFile> m_file;  // the recording
    double m_due = 0;       // on the frame clock
    bool m_hasBegun = false;
    Shared<DecodedSound> m_sound;
    Voice m_voice;
};
