#pragma once
#include "engine/core/Enum.h"

/// Coins, stone, gems, energy, lives and boosters are the player's own; those from `Sliver` on are held by
/// the server.
ENUM(CurrencyID, NONE, Emblems, Stone, Premium, Energy, Life, Booster_Shovel, Booster_Bomb, Booster_Swapper,
     Rewarded, Sliver, Copper, Steam, Orbs, EggStorage)
