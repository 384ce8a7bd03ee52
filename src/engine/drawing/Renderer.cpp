#include "engine/drawing/Renderer.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Stage.h"

Renderer::Renderer() : m_material(Material::Plain()), m_age(Stage::NextAge()) {}

void Renderer::OnSight(bool isInSight) {
    isInSight ? Stage::Get().Add(*this) : Stage::Get().Remove(*this);
}

void Renderer::BoxChanged() {
    Stage::Get().Forget(*this);
}

void Renderer::SetSharedMaterial(Shared<Material> material) {
    m_material = material ? std::move(material) : Material::Plain();
    m_ownsMaterial = false;
}
const Shared<Material>& Renderer::OwnMaterial() {
    if (!m_ownsMaterial) m_material = m_material->Copy();
    m_ownsMaterial = true;
    return m_material;
}
void Renderer::SetQueue(int queue) {
    if (queue != Queue()) OwnMaterial()->SetQueue(queue);
}

Tint Renderer::TintOf(Color color) const {
    return {color, m_material->Hue(), m_material->Saturation(), m_material->Value()};
}
Bounds Renderer::FlatBox(Rect place) {
    constexpr float halfDepth = 0.1f;
    return {{place.x, place.y, -halfDepth}, {place.x + place.width, place.y + place.height, halfDepth}};
}

void Renderer::Describe(Fields<Renderer>& fields) {
    fields.Add("material", &Renderer::m_material)
        .Add("sortingLayer", &Renderer::m_layer)
        .Add("order", &Renderer::m_order)
        .Add("mask", &Renderer::m_mask);
}

namespace {
struct NamedLayer {
    int id;
    std::string_view name;
};
constexpr NamedLayer k_layers[] = {{-2, "Ground"}, {-1, "Ground Marks"}, {0, "Default"},
                                   {1, "Signs"},   {2, "Effects"},       {9, "Screen UI"}};
}  // namespace

int SortingLayerId(std::string_view name) {
    for (const NamedLayer& layer : k_layers)
        if (layer.name == name) return layer.id;
    LogWarning("there is no sorting layer " + std::string(name));
    return 0;
}
std::string SortingLayerName(int id) {
    for (const NamedLayer& layer : k_layers)
        if (layer.id == id) return std::string(layer.name);
    return {};
}

std::string ValueJson<DrawLayer>::Read(const Json& json, DrawLayer& layer) {
    for (const NamedLayer& each : k_layers)
        if (each.name == json.AsText()) {
            layer.id = each.id;
            return {};
        }
    return "there is no sorting layer " + json.Text();
}
Json ValueJson<DrawLayer>::Write(const DrawLayer& layer) {
    return SortingLayerName(layer.id);
}
