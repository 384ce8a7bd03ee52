#pragma once
#include <string>

#include "engine/core/Shared.h"

/// The loudspeakers.
struct AudioDevice {
    /// False, with the reason logged, when there are none. The game then runs on in silence: nothing else
    /// differs.
    static bool Open();
    static bool IsOpen();

    struct Decoded {
        void* chunk = nullptr;  // for a `DecodedSound`
        std::string error;
    };
    /// Turns a file into what the device plays. On any thread.
    static Decoded Decode(const std::string& file);
};

/// A sound in the form that the device plays.
class DecodedSound : public Object {
public:
    explicit DecodedSound(void* chunk) : m_chunk(chunk) {}
    ~DecodedSound() override;
    void* Chunk() const { return m_chunk; }

private:
    void* m_chunk;
};

/// A sound that is being heard. All calls do nothing once it has ended.
class Voice {
public:
    Voice() = default;
    Voice(const DecodedSound& sound, bool loops, float volume);

    bool IsHeard() const;  // also while paused
    void SetVolume(float volume) const;
    void Pause(bool paused) const;
    void Stop() const;
    /// Within half a second. The device keeps the sound for so long.
    void FadeOut(Shared<DecodedSound> sound) const;

private:
    int m_channel = -1;
    uint32_t m_turn = 0;  // of the channel, which is used again later
};
