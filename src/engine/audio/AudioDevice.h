#pragma once
#include <memory>
#include <string>

#include "engine/core/Shared.h"

/// The loudspeakers.
struct AudioDevice {
    /// If there are none, logs the reason and returns false. The game then runs silently,
    /// without any other difference.
    static bool Open();
    static bool IsOpen();

    /// One of the two, or neither with the reason.
    struct Decoded {
        std::shared_ptr<void> sound;  // a short one, ready to be played
        std::shared_ptr<void> music;  // decoded while it plays
        std::string error;
    };
    /// Converts a file to what the device plays. Works on any thread.
    static Decoded Decode(std::string file, bool isMusic);

    /// Called each frame: lowers music for the voices that ask for it.
    static void Update();
};

/// A sound in the device's own format.
class DecodedSound : public Object {
public:
    explicit DecodedSound(AudioDevice::Decoded decoded) : m_decoded(std::move(decoded)) {}

private:
    friend class Voice;
    AudioDevice::Decoded m_decoded;
};

/// How much of a sound each loudspeaker plays, 0 to 1.
struct Balance {
    float left = 1, right = 1;
    bool operator==(const Balance&) const = default;
};

/// A sound that is playing. All calls do nothing once it has ended.
class Voice {
public:
    Voice() = default;
    Voice(const DecodedSound& sound, bool loops, float volume, Balance balance);

    /// False if there was no room: only one piece of music can play at a time, until it has faded out.
    bool HasBegun() const { return m_channel != k_none; }
    bool IsHeard() const;  // also while paused
    void SetVolume(float volume) const;
    void SetBalance(Balance balance) const;  // not for music
    void Pause(bool paused) const;
    /// Lowers the music until this has ended.
    void SinkMusic() const;
    void Stop() const;
    /// Takes up to half a second, for which the device keeps the sound.
    void FadeOut(Shared<DecodedSound> sound) const;

private:
    static constexpr int k_none = -1;
    int m_channel = k_none;
    uint32_t m_turn = 0;  // of the channel, which is reused later
};
