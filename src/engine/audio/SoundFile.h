#pragma once
#include <string>
#include <string_view>

#include "engine/audio/AudioDevice.h"
#include "engine/core/Task.h"

/// What a clip sounds like: a file, or bytes in memory.
class SoundFile : public Object {
public:
    SoundFile(std::string path, std::string bytes) : m_path(std::move(path)), m_bytes(std::move(bytes)) {}

    float Length();
    /// None while it is being decoded, which the first call starts on a worker, and for a damaged file.
    /// Whoever plays it holds it: a long one is forgotten when the last holder lets go.
    Shared<DecodedSound> Sound();
    bool IsDamaged() const { return m_isDamaged; }

private:
    Task<> Decode();

    std::string m_path, m_bytes;
    float m_length = -1;
    Shared<DecodedSound> m_kept;
    Ref<DecodedSound> m_lent;
    bool m_isDecoding = false, m_isDamaged = false;
};

/// Seconds of sound in a WAV or Ogg file, told by its headers; 0 when they make no sense.
float SoundLength(std::string_view file);
