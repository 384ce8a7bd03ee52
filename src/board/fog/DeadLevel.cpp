#include "board/fog/DeadLevel.h"

#include <algorithm>

#include "devtools/DEBUG.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Static.h"

namespace {
constexpr float k_brightnessOfDeadPictures = 0.8f;
}  // namespace

DeadLevel::Statics& DeadLevel::S() {
    return Static<Statics>();
}

void DeadLevel::Add(DeadLevel level) {
    if (Shared<Material> colors = Material::Find("Resource_Material_HSV")) {
        level.SharedDefaultMaterial = colors->Copy();
        level.SharedDefaultMaterial->SetFloat("_Saturation", level.DeadSaturation);
        level.SharedDefaultMaterial->SetFloat("_Value", level.DeadBrightness);
        level.GroundMaterial = colors->Copy();
        level.GroundMaterial->SetFloat("_Value", level.DeadBrightness / k_brightnessOfDeadPictures);
    }
    S().s_MaxDeadLevel = std::max(S().s_MaxDeadLevel, level.Level);
    S().DeadLevels.Set(level.Level, std::move(level));
    DebugPrint(&DEBUG::PrintSharedDeadMaterialCounts, "Dead levels with materials: {0}",
               S().DeadLevels.Count());
}
