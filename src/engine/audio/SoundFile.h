#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioDevice.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

/// The sound of a clip: a file, or bytes in memory. Anything longer than a short sound is music, which the
/// device decodes while playing.
class SoundFile : public Object {
public:
    SoundFile(std::string path, std::string bytes) : m_path(std::move(path)), m_bytes(std::move(bytes)) {}

    float Length();
    /// None for a damaged file, and while it is being decoded, which the first call starts on a worker.
    /// Sources hold it while they play it: music is freed with its last holder.
    Shared<DecodedSound> Sound();
    bool IsDamaged() const { return m_isDamaged; }

    /// Decodes the short ones in advance, so that each can be heard in the frame in which it starts.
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

/// The length in seconds of a WAV or Ogg file, from its headers; 0 if they are invalid.
float SoundLength(std::string_view file);
