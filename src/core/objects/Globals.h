#pragma once
#include "core/game/TableValues.h"
#include "engine/drawing/Material.h"
#include "foundation/Singleton.h"

/// The helpers that the whole game shares. What takes time runs on the one in the scene; all else works
/// without it.
class Globals : public Singleton<Globals>, public GlobalHelpers {
public:
    static constexpr const char* k_homeLevelID = "Level_Home";
    // Living tiles that must be free before new work begins on a board, lest it fills up.
    static constexpr int k_minFreeLivingTiles = 2, k_minFreeLivingTilesToInitiateHarvests = 3,
                         k_minFreeLivingTilesForBeingToCreateObjects = 5;
    static constexpr float k_chanceOfTier2HomeEggProxyChest = 0.2f;
    /// Stands in tables for an egg of the level being played; the other one when that level has none.
    static constexpr const char* k_LEVEL_EGG = "LEVEL_EGG";
    static constexpr const char* k_DEFAULT_EGG = "Dragon_Crimson_0";
    static constexpr const char* k_defaultDialogTextColorRed = "[63020B]";
    /// No object can really be farther away.
    static constexpr RangeF k_CRAZY_FLOAT_POSITION_CHECK_RANGE{-9999, 9999};

    /// Paints what is still locked as a black shape.
    static Shared<Material> HSV_BLACK_Material() { return Material::Find("Resource_Material_HSV_0-0-0"); }
    static float k_minDragonPowerMultiplierToDropT2ProxyChest();
};
