#include "core/objects/Globals.h"

#include "data/FablecrestAppConfig.h"

float Globals::k_minDragonPowerMultiplierToDropT2ProxyChest() {
    return FablecrestAppConfig::LOCKED_CHEST_TIER_CONST() *
           FablecrestAppConfig::LOCKED_CHEST_APPEARANCE_MULTIPLIER();
}
