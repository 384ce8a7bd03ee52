#include "engine/drawing/Material.h"

#include "engine/core/Json.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/files/Resources.h"

namespace {
constexpr std::string_view k_material = ".material";  // the kind of resource

struct Materials {
    Map<std::string, Shared<Material>> byName;
    Shared<Material> plain = Make<Material>();
};
}  // namespace

Shared<Material> Material::Plain() {
    return Static<Materials>().plain;
}

Shared<Material> Material::Find(std::string_view name) {
    auto& known = Static<Materials>().byName;
    if (auto* found = known.Find(name)) return *found;
    Shared<Material> material;
    if (Json json = Resources::LoadJson(name, k_material); json.IsObject()) {
        material = Make<Material>();
        material->m_state = {std::string(name),
                             int(json["queue"].AsInt(k_usualQueue)),
                             json.Has("_Hue") || json.Has("_Saturation") || json.Has("_Value"),
                             float(json["_Hue"].AsFloat(0)),
                             float(json["_Saturation"].AsFloat(1)),
                             float(json["_Value"].AsFloat(1))};
    }
    return known.Add(std::string(name), material);
}

Shared<Material> Material::Copy() const {
    Shared<Material> copy = Make<Material>();
    copy->m_state = m_state;
    return copy;
}

float Material::State::*Material::Property(std::string_view name) const {
    if (!m_state.changesColors) return nullptr;
    return name == "_Hue"          ? &State::hue
           : name == "_Saturation" ? &State::saturation
           : name == "_Value"      ? &State::value
                                   : nullptr;
}
float Material::GetFloat(std::string_view name) const {
    auto property = Property(name);
    return property ? m_state.*property : 0;
}
void Material::SetFloat(std::string_view name, float value) {
    if (auto property = Property(name)) m_state.*property = value;
}

std::string ValueJson<Shared<Material>>::Read(const Json& json, Shared<Material>& material) {
    material = json.IsNone() ? Material::Plain() : Material::Find(json.AsText());
    if (material) return {};
    material = Material::Plain();
    return "there is no material " + json.Text();
}
Json ValueJson<Shared<Material>>::Write(const Shared<Material>& material) {
    return material && !material->Name().empty() ? Json(material->Name()) : Json();
}
