#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class LootTable;

/// Replaces an object by what a loot table gives, when the level begins.
class AutoReplaceDrawn : public Component {
public:
    Ptr<LootTable> LootTable;
    void Start() override;
};
