#pragma once
#include <array>
#include <map>
#include <string>

#include "engine/core/Map.h"
#include "engine/drawing/Material.h"

/// How dead land can be, from 1 up. The sheets of the tilesets define the levels, each with more hit points
/// than the one before.
struct DeadLevel {
    int Level = 0;
    int HP = 0;
    float DeadSaturation = 0, DeadBrightness = 0;
    int RevivalScore = 0;
    std::string vezId, questId;
    int workTime = 60;
    Shared<Material> GroundMaterial;  // for ground that has a dead picture of its own

    /// None where the package has no material whose colours can be shifted.
    Shared<Material> GetSharedMaterialForHSV(float hue) const;
    /// For what stands on such land, and is drawn with the given material elsewhere: it keeps its hue.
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
