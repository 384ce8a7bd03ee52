#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class LootTable;

/// Replaces an object with a draw from a loot table when the level begins.
class AutoReplaceDrawn : public Component {
public:
    Ptr<LootTable> LootTable;
    void Start() override;
};
