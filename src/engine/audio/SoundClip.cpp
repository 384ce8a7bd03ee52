#include "engine/audio/SoundClip.h"

#include <algorithm>
#include <utility>

#include "engine/audio/SoundFile.h"
#include "engine/core/Json.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"

namespace {
struct Library {
    Map<std::string, SoundClip> clips;  // clips never move in memory
    Map<std::string, ClipBundle> bundles;
    std::vector<Shared<SoundFile>> files;
    Map<std::string, Ptr<SoundFile>> byPath;

    Ptr<SoundFile> AddFile(std::string path, std::string bytes) {
        files.push_back(Make<SoundFile>(std::move(path), std::move(bytes)));
        return files.back().Get();
    }
};
}  // namespace

void SoundIndex::Clip::Describe(Fields<Clip>& fields) {
    fields.Add<&Clip::files>().Add<&Clip::climbs>().Add<&Clip::sinksMusic>();
}
void SoundIndex::Describe(Fields<SoundIndex>& fields) {
    fields.Add<&SoundIndex::clips>().Add<&SoundIndex::bundles>();
}

float SoundClip::Length() const {
    float longest = 0;
    for (Ptr<SoundFile> recording : m_recordings) longest = std::max(longest, recording->Length());
    return longest;
}

Ptr<SoundFile> SoundClip::ForStart() {
    constexpr double k_longestStep = 0.7;
    size_t count = m_recordings.size();
    if (count < 2) return count ? m_recordings[0] : nullptr;
    if (m_climbs && Time::FrameClock() - std::exchange(m_lastStart, Time::FrameClock()) > k_longestStep)
        m_starts = 0;
    size_t step = m_starts++ % (m_climbs ? 2 * count - 2 : count);
    return m_recordings[std::min(step, 2 * count - 2 - step)];
}

void AudioLibrary::Load() {
    SoundIndex index = Resources::LoadSettings<SoundIndex>("sounds").value_or(SoundIndex());
    for (auto [name, clip] : index.clips) {
        for (std::string& file : clip.files) file = Files::Join(Places::Package(), file);
        Add(name, clip);
    }
    for (const auto& [name, clips] : index.bundles) AddBundle(name, clips);
}

void AudioLibrary::DecodeShort() {
    if (!AudioDevice::IsOpen()) return;
    std::vector<Ptr<SoundFile>> files;
    for (const Shared<SoundFile>& file : Static<Library>().files) files.push_back(file.Get());
    SoundFile::DecodeShort(std::move(files)).Forget();
}

bool AudioLibrary::Has(std::string_view name) {
    Library& library = Static<Library>();
    const SoundClip* clip = library.clips.Find(name);
    const ClipBundle* bundle = library.bundles.Find(name);
    return (clip && !clip->Recordings().empty()) || (bundle && !bundle->Clips().IsEmpty());
}

Ptr<SoundClip> AudioLibrary::FindClip(std::string_view name) {
    if (name.empty()) return nullptr;
    SoundClip& clip = Static<Library>().clips.GetOrAdd(std::string(name));
    clip.m_name = name;
    return &clip;
}

Ptr<ClipBundle> AudioLibrary::FindBundle(std::string_view name) {
    if (name.empty()) return nullptr;
    ClipBundle& bundle = Static<Library>().bundles.GetOrAdd(std::string(name));
    bundle.m_name = name;
    return &bundle;
}

void AudioLibrary::Add(std::string_view name, const SoundIndex::Clip& clip) {
    SoundClip& added = *FindClip(name);
    added.m_recordings.clear();
    added.m_climbs = clip.climbs;
    added.m_sinksMusic = clip.sinksMusic;
    for (const std::string& path : clip.files) {
        Ptr<SoundFile>& file = Static<Library>().byPath.GetOrAdd(path);
        if (!file) file = Static<Library>().AddFile(path, "");
        added.m_recordings.push_back(file);
    }
}

void AudioLibrary::AddBytes(std::string_view clip, std::string bytes) {
    FindClip(clip)->m_recordings = {Static<Library>().AddFile("", std::move(bytes))};
}

void AudioLibrary::AddBundle(std::string_view bundle, const std::vector<std::string>& clips) {
    List<Ptr<SoundClip>>& list = FindBundle(bundle)->m_clips;
    list.Clear();
    for (const std::string& clip : clips) list.Add(FindClip(clip));
}

std::string ValueJson<Ptr<SoundClip>>::Read(const Json& json, Ptr<SoundClip>& clip) {
    clip = AudioLibrary::FindClip(json.AsText());
    return json.IsText() || json.IsNone() ? "" : "expected the name of a clip";
}
Json ValueJson<Ptr<SoundClip>>::Write(const Ptr<SoundClip>& clip) {
    return clip ? Json(clip->Name()) : Json();
}

std::string ValueJson<Ptr<ClipBundle>>::Read(const Json& json, Ptr<ClipBundle>& bundle) {
    bundle = AudioLibrary::FindBundle(json.AsText());
    return json.IsText() || json.IsNone() ? "" : "expected the name of a clip bundle";
}
Json ValueJson<Ptr<ClipBundle>>::Write(const Ptr<ClipBundle>& bundle) {
    return bundle ? Json(bundle->Name()) : Json();
}
