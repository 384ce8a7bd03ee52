#include "fx/HSV.h"

#include "core/app/Faults.h"
#include "engine/drawing/SpriteRenderer.h"

namespace {
constexpr const char *k_hue = "_Hue", *k_saturation = "_Saturation", *k_value = "_Value";
}

HSV HSV::GetLerpSnapshot(const HSV& start, const HSV& end, float fraction) {
    auto between = [&](float a, float b) { return a + (b - a) * fraction; };
    return {between(start.H, end.H), between(start.S, end.S), between(start.V, end.V)};
}

std::optional<HSV> HSV::ExtractFrom(Ref<Node> node) {
    auto sprite = node->GetComponentInChildren<SpriteRenderer>(true);
    return sprite ? std::optional(ExtractFrom(*sprite->SharedMaterial())) : std::nullopt;
}
HSV HSV::ExtractFrom(const Material& material, bool reportMissing) {
    auto read = [&](const char* property, float plain) {
        if (material.HasProperty(property)) return material.GetFloat(property);
        if (reportMissing)
            ReportFault(
                "Trying to extract HSV values from an HSV material, but it's not actually an HSV material. "
                "Material: " +
                material.Name() + ". Property: " + property + ".");
        return plain;
    };
    return {read(k_hue, 0), read(k_saturation, 1), read(k_value, 1)};
}
void HSV::ApplyTo(Material& material) const {
    material.SetFloat(k_hue, H);
    material.SetFloat(k_saturation, S);
    material.SetFloat(k_value, V);
}
