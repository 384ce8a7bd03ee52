#include "engine/audio/SoundFile.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"

namespace {
constexpr float k_longestShort = 15;  // seconds; a minute of music would take 10 MB once decoded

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
    // The first page gives the samples per second, the last one their total.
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

SoundFile::Contents SoundFile::Read(const std::string& path, const std::string& bytes) {
    Contents contents;
    auto file = path.empty() ? bytes : Files::TryRead(path);
    if (file) contents.bytes = std::move(*file);
    contents.length = SoundLength(contents.bytes);
    if (contents.length <= 0) contents.error = file ? "neither WAV nor Ogg, or empty" : "can't be read";
    return contents;
}
bool SoundFile::Contents::IsMusic() const {
    return length > k_longestShort;
}
void SoundFile::Contents::Decode() {
    if (!error.empty()) return;
    decoded = AudioDevice::Decode(std::move(bytes), IsMusic());
    error = decoded.error;
}

void SoundFile::Take(const Contents& contents) {
    if (!contents.error.empty() && !std::exchange(m_isDamaged, true))
        LogError("sound " + m_path + ": " + contents.error);
    m_length = contents.length;
    if (m_lent || !contents.decoded.sound) return;
    m_kept = contents.decoded.sound;
    m_lent = m_kept;
}

float SoundFile::Length() {
    if (m_length < 0) Take(Read(m_path, m_bytes));
    return m_length;
}

Shared<DecodedSound> SoundFile::Sound() {
    if (m_isDamaged) return nullptr;
    if (m_lent && m_lent->IsLost()) m_lent = m_kept = nullptr;
    Shared<DecodedSound> sound = m_kept ? m_kept : Shared<DecodedSound>(m_lent.Get());
    if (!sound && !m_isDecoding) Decode().Forget();
    if (m_length > k_longestShort) m_kept = nullptr;
    return sound;
}

Task<> SoundFile::Decode() {
    m_isDecoding = true;
    Contents contents = co_await RunOnWorker([path = m_path, bytes = m_bytes] {
        Contents read = Read(path, bytes);
        read.Decode();
        return read;
    });
    m_isDecoding = false;
    Take(contents);
}

Task<> SoundFile::DecodeShort(std::vector<Ptr<SoundFile>> files) {
    std::vector<std::pair<std::string, std::string>> sources;
    for (Ptr<SoundFile> file : files) sources.emplace_back(file->m_path, file->m_bytes);
    std::vector<Contents> all = co_await RunOnWorker([=] {
        std::vector<Contents> read;
        for (const auto& [path, bytes] : sources) {
            read.push_back(Read(path, bytes));
            if (!read.back().IsMusic()) read.back().Decode();
            read.back().bytes.clear();
        }
        return read;
    });
    for (size_t i = 0; i < files.size(); ++i) files[i]->Take(all[i]);
}
