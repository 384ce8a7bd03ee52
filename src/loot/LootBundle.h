#pragma once
#include "engine/core/Object.h"

/// The loot that an object carries.
class LootBundle : public Object {};
