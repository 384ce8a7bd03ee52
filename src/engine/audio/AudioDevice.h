#pragma once
#include <memory>
#include <string>

#include "engine/core/Shared.h"

/// The loudspeakers.
struct AudioDevice {
    /// False, with the reason logged, when there are none. The game then runs on in silence: nothing else
    /// differs.
    static bool Open();
    static bool IsOpen();

    /// One of the two, or neither and the reason.
    struct Decoded {
        std::shared_ptr<void> sound;  // a short one, ready to be played
        std::shared_ptr<void> music;  // which is decoded while it plays
        std::string error;
    };
    /// Turns a file into what the device plays. On any thread.
    static Decoded Decode(std::string file, bool isMusic);

    /// Each frame: music makes room for the voices that ask for it.
    static void Update();
};

/// A sound in the form that the device plays.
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

/// A sound that is being heard. All calls do nothing once it has ended.
class Voice {
public:
    Voice() = default;
    Voice(const DecodedSound& sound, bool loops, float volume, Balance balance);

    /// False when there was no room: only one piece of music is heard at a time, until it has faded.
    bool HasBegun() const { return m_channel != k_none; }
    bool IsHeard() const;  // also while paused
    void SetVolume(float volume) const;
    void SetBalance(Balance balance) const;  // not of music
    void Pause(bool paused) const;
    /// Music makes room until this has ended.
    void SinkMusic() const;
    void Stop() const;
    /// Within half a second. The device keeps the sound for so long.
    void FadeOut(Shared<DecodedSound> sound) const;

private:
    static constexpr int k_none = -1;
    int m_channel = k_none;
    uint32_t m_turn = 0;  // of the channel, which is used again later
};
