#pragma once
#include <memory>
#include <string>

#include "engine/core/Shared.h"

class DecodedSound;

/// The loudspeakers.
struct AudioDevice {
    /// If there are none, logs the reason and returns false. The game then runs silently,
    /// without any other difference.
    static bool Open();
    static bool IsOpen();
    /// Call it when the device is lost, as when the sound server restarts. Opens it again as soon as the
    /// server is back. Until then it isn't open; all voices end.
    static void NoticeLoss();

    /// Has a sound, or else the error. Both are empty if the device isn't open.
    struct Decoded {
        Shared<DecodedSound> sound;
        std::string error;
    };
    /// Converts a file to what the device plays. Works on any thread.
    static Decoded Decode(std::string file, bool isMusic);

    /// Called each frame: lowers music for the voices that ask for it, and opens a lost device again.
    static void Update();
};

/// A short sound in the device's own format, or music, which is decoded while it plays.
class DecodedSound : public Object {
public:
    DecodedSound(std::shared_ptr<void> data, bool isMusic);
    ~DecodedSound() override;
    /// Whether the device has been closed since. The file must then be decoded again.
    bool IsLost() const;

private:
    friend class Voice;
    void* m_data;
    bool m_isMusic;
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
