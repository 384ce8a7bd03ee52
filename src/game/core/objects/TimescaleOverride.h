#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"

/// Marks a scene's node whose time may differ from the game's.
class TimescaleOverride : public Component {
public:
    bool ShouldLogTime = false;

    static void Describe(Fields<TimescaleOverride>& fields) {
        fields.Add<&TimescaleOverride::ShouldLogTime>();
    }
};
