#pragma once
#include "engine/core/Enum.h"

/// Coins, stone, gems, energy, lives and boosters are stored by the game; `Sliver` and those
/// after it by the server.
ENUM(CurrencyID, NONE, Emblems, Stone, Premium, Energy, Life, Booster_Shovel, Booster_Bomb, Booster_Swapper,
     Rewarded, Sliver, Copper, Steam, Orbs, EggStorage)
