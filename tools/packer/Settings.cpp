// Settings assets: content/settings/NAME.json, which the game reads as they are. A name may have folders.
#include "Packer.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/files/Files.h"

void PackSettings(Packer& packer) {
    for (const Packer::Path& file : packer.Files("settings", {".json"})) {
        std::string text = Files::Read(file);
        try {
            packer.Write(std::filesystem::relative(file, packer.Content() / "settings"),
                         Json::Parse(text, true).Text());
        } catch (const FormatError& error) {
            packer.Problem(file, 1, 1, error.what());
        }
    }
}
