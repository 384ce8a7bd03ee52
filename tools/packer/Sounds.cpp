// The game's sounds: content/sounds/sounds.csv lists the short sounds for each name; each piece of music has
// its own. They are packed unchanged, with an index.
#include <set>

#include "Packer.h"
#include "engine/audio/SoundClip.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/text/Csv.h"

namespace fs = std::filesystem;

namespace {
std::string Packed(std::string_view sound) {
    return "sounds/" + std::string(sound) + ".ogg";
}

/// All recordings of a recipe: "tick+" means tick_1, tick_2 and so on, played in turn; with "fog>", they rise
/// in pitch. Any other word is a single sound.
SoundIndex::Clip ClipOf(std::string_view word, const std::set<std::string>& sounds) {
    if (sounds.contains(std::string(word))) return {{Packed(word)}};
    SoundIndex::Clip clip{.climbs = word.ends_with('>')};
    if (!clip.climbs && !word.ends_with('+')) return clip;
    std::string recipe = std::string(word.substr(0, word.size() - 1)) + "_";
    for (int i = 1; sounds.contains(recipe + std::to_string(i)); ++i)
        clip.files.push_back(Packed(recipe + std::to_string(i)));
    return clip;
}
}  // namespace

void PackSounds(Packer& packer) {
    std::vector<fs::path> files = packer.Files("sounds", {".ogg"});
    if (files.empty()) return AudioLibrary::Load();  // those of the package below
    SoundIndex index;
    std::set<std::string> sounds, names;
    for (const fs::path& file : files) {
        std::string name = file.stem();
        packer.Write(Packed(name), Files::Read(file));
        sounds.insert(name);
        if (file.parent_path().filename() == "music") index.clips.Set(name, {{Packed(name)}});
    }
    fs::path list = packer.Content() / "sounds/sounds.csv";
    std::vector<CsvRow> rows = packer.ReadCsv(list);
    for (size_t i = 1; i < rows.size(); ++i) {
        rows[i].cells.resize(3);
        const std::string &name = rows[i].cells[0], &words = rows[i].cells[1], &sinksMusic = rows[i].cells[2];
        std::vector<std::string_view> own = Split(words, ' ');
        std::erase(own, "");
        bool isBundle = name.find("Bundle") != name.npos;
        if (!names.insert(name).second) packer.Problem(list, rows[i].line, 1, name + " is there twice");
        if (own.empty() || (own.size() > 1 && !isBundle))
            packer.Problem(list, rows[i].line, 2, "a bundle has sounds, anything else has one");
        for (std::string_view word : own) {
            SoundIndex::Clip clip = ClipOf(word, sounds);
            if (clip.files.empty()) {
                packer.Problem(list, rows[i].line, 2, "there is no sound " + std::string(word));
                continue;
            }
            clip.sinksMusic = !sinksMusic.empty();
            // Each name is a separate clip, even if they share a sound.
            std::string clipName = isBundle ? name + "/" + std::string(word) : name;
            if (isBundle) index.bundles.GetOrAdd(name).push_back(clipName);
            index.clips.Set(clipName, std::move(clip));
        }
    }
    packer.Write("sounds.json", ToJson(index).Text());
    AudioLibrary::Load();
}
