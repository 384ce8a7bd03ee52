// Materials by name: content/materials/*.json.
#include "Packer.h"
#include "engine/core/Json.h"

void PackMaterials(Packer& packer) {
    for (const auto& file : packer.Files("materials", {".json"})) {
        for (const auto& [name, material] : packer.ReadJson(file).Members())
            packer.Write(name + ".material", material.Text());
    }
}
