#pragma once
#include <optional>

#include "engine/core/Node.h"
#include "engine/drawing/Material.h"

/// How a material shifts colours: the hue in degrees, the others as factors.
struct HSV {
    static constexpr float V_WHITE = 10, V_BLACKOUT = -1;

    static const HSV BrightWhite, Blackout;

    float H = 0, S = 1, V = 1;

    /// The material that supports this, as do its copies.
    static Shared<Material> HSV_Material() { return Material::Find("Resource_Material_HSV"); }
    static HSV GetLerpSnapshot(const HSV& start, const HSV& end, float fraction);
    /// From the first sprite below the node; none if there are no sprites.
    static std::optional<HSV> ExtractFrom(Ref<Node> node);
    /// Values that the material lacks stay neutral, reported on request.
    static HSV ExtractFrom(const Material& material, bool reportMissing = false);
    void ApplyTo(Material& material) const;
};

inline constexpr HSV HSV::BrightWhite{0, 1, V_WHITE}, HSV::Blackout{0, 0, V_BLACKOUT};
