// Materials by name: content/materials/*.json.
#include "Packer.h"
#include "engine/core/Json.h"
#include "engine/files/Files.h"

void PackMaterials(Packer& packer) {
    const std::set<std::string> properties = {"queue", "_Hue", "_Saturation", "_Value"};
    for (const auto& file : packer.Files("materials", {".json"}))
        for (const auto& [name, material] : packer.ReadJson(file).Members()) {
            packer.Write(name + ".material", material.Text());
            for (const auto& [property, value] : material.Members())
                if (!properties.contains(property))
                    packer.ProblemAt(file, Files::Read(file), {name, property},
                                     "no such property: " + property);
        }
}
