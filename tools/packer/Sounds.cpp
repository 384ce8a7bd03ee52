// What the game hears: content/sounds/sounds.csv says which short sounds stand behind a name; each piece of
// music has its own. They are packed as they are, with an index. "a+b+c" are recordings of one sound that
// come in turn; those of "a>b>c" climb.
#include <set>

#include "Packer.h"
#include "engine/audio/SoundClip.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/text/Csv.h"

namespace fs = std::filesystem;

void PackSounds(Packer& packer) {
    std::vector<fs::path> files = packer.Files("sounds", {".ogg"});
    if (files.empty()) return AudioLibrary::Load();  // of the package below
    Json clips, bundles;
    std::set<std::string> sounds, names;
    for (const fs::path& file : files) {
        fs::path packed = "sounds" / file.filename();
        packer.Write(packed, Files::Read(file));
        sounds.insert(file.stem());
        if (file.parent_path().filename() == "music") clips.Set(file.stem().string(), packed.string());
    }
    fs::path list = packer.Content() / "sounds/sounds.csv";
    std::vector<CsvRow> rows = ParseCsv(Files::Read(list));
    for (size_t i = 1; i < rows.size(); ++i) {
        const std::string& name = rows[i].cells[0];
        std::vector<std::string_view> own;
        if (rows[i].cells.size() > 1) own = Split(rows[i].cells[1], ' ');
        std::erase(own, "");
        bool isBundle = name.find("Bundle") != name.npos;
        if (!names.insert(name).second) packer.Problem(list, rows[i].line, 1, name + " is there twice");
        if (own.empty() || (own.size() > 1 && !isBundle))
            packer.Problem(list, rows[i].line, 2, "a bundle has sounds, anything else has one");
        Json members = Json::MakeArray();
        for (std::string_view word : own) {
            // Each name is a clip of its own, also where they share a sound.
            std::string clip = isBundle ? name + "/" + std::string(word) : name;
            char sign = word.find('>') == word.npos ? '+' : '>';
            std::string recordings;
            for (std::string_view sound : Split(word, sign)) {
                if (!sounds.contains(std::string(sound)))
                    packer.Problem(list, rows[i].line, 2, "there is no sound " + std::string(sound));
                if (!recordings.empty()) recordings += sign;
                recordings += "sounds/" + std::string(sound) + ".ogg";
            }
            clips.Set(clip, recordings);
            members.Add(clip);
        }
        if (isBundle) bundles.Set(name, std::move(members));
    }
    packer.Write("sounds.json", Json::MakeObject({{"clips", clips}, {"bundles", bundles}}).Text());
    AudioLibrary::Load();
}
