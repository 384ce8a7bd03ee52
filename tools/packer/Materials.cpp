// Materials by name: content/materials/*.json.
#include "Packer.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/files/Files.h"

void PackMaterials(Packer& packer) {
    for (const auto& file : packer.Files("materials", {".json"})) {
        std::string text = Files::Read(file);
        try {
            for (const auto& [name, material] : Json::Parse(text, true).Members())
                packer.Write(name + ".material", material.Text());
        } catch (const FormatError& error) {
            packer.ProblemAt(file, text, {}, error.what());
        }
    }
}
