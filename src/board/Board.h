#pragma once
#include "engine/core/MathTypes.h"

/// The isometric ground on which everything stands.
class Board {
public:
    /// Cell (x, y) reaches from grid point (x, y) to (x + 1, y + 1): x runs right and slightly up, y left and
    /// up.
    static constexpr Vector2 MapGridToWorld(float x, float y) {
        return {1.202107f * x - 0.49975f * y, 0.261094f * x + 0.60745f * y};
    }
};
