#include "board/fog/DeadLevel.h"

#include <algorithm>

#include "core/app/DEBUG.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Static.h"
#include "fx/HSV.h"

namespace {
constexpr float k_brightnessOfDeadPictures = 0.8f;
}  // namespace

DeadLevel::Statics& DeadLevel::S() {
    return Static<Statics>();
}

void DeadLevel::Add(DeadLevel level) {
    if (Shared<Material> colors = HSV::HSV_Material()) {
        level.GroundMaterial = colors->Copy();
        level.GroundMaterial->SetFloat("_Value", level.DeadBrightness / k_brightnessOfDeadPictures);
    }
    S().s_MaxDeadLevel = std::max(S().s_MaxDeadLevel, level.Level);
    S().DeadLevels.Set(level.Level, std::move(level));
    DebugPrint(&DEBUG::PrintSharedDeadMaterialCounts, "Dead levels with materials: {0}",
               S().DeadLevels.Count());
}

Shared<Material> DeadLevel::GetSharedMaterialForHSV(float hue) const {
    Shared<Material>& shared = S().SharedDeadMaterials[{hue, DeadSaturation, DeadBrightness}];
    if (shared) return shared;
    Shared<Material> colors = HSV::HSV_Material();
    if (!colors) return nullptr;
    shared = colors->Copy();
    HSV{hue, DeadSaturation, DeadBrightness}.ApplyTo(*shared);
    return shared;
}
Shared<Material> DeadLevel::GetSharedMaterialForSpriteAtDeadLevel(const Material& living) const {
    return GetSharedMaterialForHSV(living.Hue());
}
