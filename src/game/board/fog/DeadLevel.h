#pragma once
#include <array>
#include <map>
#include <string>

#include "engine/core/Map.h"
#include "engine/drawing/Material.h"

/// A degree of deadness, from 1 up. The sheets of the tilesets define the levels, each with more hit
/// points than the one before.
struct DeadLevel {
    int Level = 0;
    int HP = 0;
    float DeadSaturation = 0, DeadBrightness = 0;
    int RevivalScore = 0;
    std::string vezId, questId;
    int workTime = 60;
    Shared<Material> GroundMaterial;  // for ground with its own dead picture

    /// None if the package has no material whose colours can be shifted.
    Shared<Material> GetSharedMaterialForHSV(float hue) const;
    /// For things on such land that normally use the given material; keeps their hue.
    Shared<Material> GetSharedMaterialForSpriteAtDeadLevel(const Material& living) const;

    struct Statics {
        Map<int, DeadLevel> DeadLevels;  // by level
        int s_MaxDeadLevel = 0;
        /// By hue, saturation and brightness, for all levels.
        std::map<std::array<float, 3>, Shared<Material>> SharedDeadMaterials;
    };
    static Statics& S();
    static void Add(DeadLevel level);
    static const DeadLevel* Find(int level) { return S().DeadLevels.Find(level); }
};
