#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioDevice.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

/// What a clip sounds like: a file, or bytes in memory. What is longer than a short sound is music, which the
/// device decodes while it plays.
class SoundFile : public Object {
public:
    SoundFile(std::string path, std::string bytes) : m_path(std::move(path)), m_bytes(std::move(bytes)) {}

    float Length();
    /// None while it is being decoded, which the first call starts on a worker, and for a damaged file.
    /// Whoever plays it holds it: music is forgotten when the last holder lets go.
    Shared<DecodedSound> Sound();
    bool IsDamaged() const { return m_isDamaged; }

    /// Decodes the short ones in advance, so that each is heard in the frame in which it begins.
    static Task<> DecodeShort(std::vector<Ptr<SoundFile>> files);

private:
    struct Contents {
        std::string bytes, error;
        float length = 0;
        AudioDevice::Decoded decoded;

        void Decode();
        bool IsMusic() const;
    };
    Task<> Decode();
    static Contents Read(const std::string& path, const std::string& bytes);
    void Take(const Contents& contents);

    std::string m_path, m_bytes;
    float m_length = -1;
    Shared<DecodedSound> m_kept;
    Ref<DecodedSound> m_lent;
    bool m_isDecoding = false, m_isDamaged = false;
};

/// Seconds of sound in a WAV or Ogg file, told by its headers; 0 when they make no sense.
float SoundLength(std::string_view file);
