#pragma once

/// The short motions that the game asks for by name.
struct Tween {
    static void ShakeCamera_LandKilled();
    /// Something heavy landed.
    static void ShakeCamera_VerticalImpact();
};
