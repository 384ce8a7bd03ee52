#pragma once
#include "level/BringHomeMenu.h"

class LevelData;

List<BringHomeOffer> DrawBringHomeOffers(const LevelData& level);
