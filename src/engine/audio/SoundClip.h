#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"

class SoundFile;

/// The contents of the package's "sounds.json".
struct SoundIndex {
    struct Clip {
        std::vector<std::string> files;  // its recordings
        bool climbs = false;             // otherwise they are played in turn
        bool sinksMusic = false;         // lowers the music until it has ended

        static void Describe(Fields<Clip>& fields);
    };
    Map<std::string, Clip> clips;
    Map<std::string, std::vector<std::string>> bundles;

    static void Describe(Fields<SoundIndex>& fields);
};

/// A sound by name. Several names may share a file and still be different clips. A clip may have several
/// recordings, and each start plays another one.
class SoundClip {
public:
    const std::string& Name() const { return m_name; }
    /// In seconds, with or without a sound device; of the longest recording. 0 if the clip was never added,
    /// or its file is damaged.
    float Length() const;
    const std::vector<Ptr<SoundFile>>& Recordings() const { return m_recordings; }
    bool SinksMusic() const { return m_sinksMusic; }
    /// The recording for the next start; none if the clip was never added. They are used in turn, or climb:
    /// up and down while starts follow each other quickly, and from the bottom after a pause.
    Ptr<SoundFile> ForStart();

private:
    friend struct AudioLibrary;
    std::string m_name;
    std::vector<Ptr<SoundFile>> m_recordings;
    bool m_climbs = false, m_sinksMusic = false;
    size_t m_starts = 0;     // in this round or climb
    double m_lastStart = 0;  // on the frame clock
};

/// Clips that belong together, in order.
class ClipBundle {
public:
    const std::string& Name() const { return m_name; }
    const List<Ptr<SoundClip>>& Clips() const { return m_clips; }

private:
    friend struct AudioLibrary;
    std::string m_name;
    List<Ptr<SoundClip>> m_clips;
};

/// All clips and bundles by name. Both can be referred to before they are added; until then a clip is
/// silent, and a bundle empty.
struct AudioLibrary {
    /// Adds everything in the package.
    static void Load();
    /// Decodes all short sounds added so far; not needed without a sound device.
    static void DecodeShort();
    /// Whether a clip or bundle with that name was added.
    static bool Has(std::string_view name);
    /// None for an empty name.
    static Ptr<SoundClip> FindClip(std::string_view name);
    static Ptr<ClipBundle> FindBundle(std::string_view name);

    // Adding a name again replaces its clip or bundle. Files are WAV or Ogg, read when first needed.
    static void Add(std::string_view name, const SoundIndex::Clip& clip);
    static void AddBytes(std::string_view clip, std::string bytes);
    static void AddBundle(std::string_view bundle, const std::vector<std::string>& clips);
};

VALUE_JSON(Ptr<SoundClip>);
VALUE_JSON(Ptr<ClipBundle>);
