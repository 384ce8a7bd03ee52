#include "engine/audio/SoundFile.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"

namespace {
constexpr float k_longestKept = 15;  // seconds; a minute of music takes 10 MB once decoded

/// A little-endian number; 0 beyond the end.
uint64_t NumberAt(std::string_view bytes, size_t at, size_t size) {
    if (at > bytes.size() || bytes.size() - at < size) return 0;
    uint64_t number = 0;
    while (size-- > 0) number = number << 8 | uint8_t(bytes[at + size]);
    return number;
}

float WaveLength(std::string_view file) {
    uint64_t bytesPerSecond = 0;
    for (size_t at = 12; at + 8 <= file.size();) {
        std::string_view part = file.substr(at, 4);
        size_t size = size_t(NumberAt(file, at + 4, 4));
        at += 8;
        if (part == "fmt ") bytesPerSecond = NumberAt(file, at + 8, 4);
        if (part == "data")
            return bytesPerSecond ? float(std::min(size, file.size() - at)) / float(bytesPerSecond) : 0;
        at += size + size % 2;
    }
    return 0;
}

float OggLength(std::string_view file) {
    // The first page says how many samples a second has, the last one how many there are.
    size_t header = file.find("\x01vorbis");
    bool isOpus = header == file.npos && file.find("OpusHead") != file.npos;
    uint64_t rate = isOpus ? 48000 : header == file.npos ? 0 : NumberAt(file, header + 12, 4);
    return rate ? float(double(NumberAt(file, file.rfind("OggS") + 6, 8)) / double(rate)) : 0;
}
}  // namespace

float SoundLength(std::string_view file) {
    if (file.starts_with("RIFF") && file.substr(8 < file.size() ? 8 : 0, 4) == "WAVE")
        return WaveLength(file);
    return file.starts_with("OggS") ? OggLength(file) : 0;
}

float SoundFile::Length() {
    if (m_length >= 0) return m_length;
    auto read = m_path.empty() ? std::nullopt : Files::TryRead(m_path);
    m_length = SoundLength(read ? *read : m_bytes);
    if (m_length <= 0) {
        m_isDamaged = true;
        LogError("sound " + m_path + ": " +
                 (read || m_path.empty() ? "neither WAV nor Ogg, or empty" : "can't be read"));
    }
    return m_length;
}

Shared<DecodedSound> SoundFile::Sound() {
    if (Length() <= 0 || m_isDamaged) return nullptr;
    Shared<DecodedSound> sound = m_kept ? m_kept : Shared<DecodedSound>(m_lent.Get());
    if (!sound && !m_isDecoding) Decode().Forget();
    if (Length() > k_longestKept) m_kept = nullptr;
    return sound;
}

Task<> SoundFile::Decode() {
    m_isDecoding = true;
    auto decoded = co_await RunOnWorker([path = m_path, bytes = m_bytes] {
        return AudioDevice::Decode(path.empty() ? bytes : Files::TryRead(path).value_or(""));
    });
    m_isDecoding = false;
    if (decoded.chunk) {
        m_kept = Make<DecodedSound>(decoded.chunk);
        m_lent = m_kept;
    } else {
        m_isDamaged = true;
        LogError("sound " + m_path + ": " + decoded.error);
    }
}
