#include "engine/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace {
constexpr float k_pi = std::numbers::pi_v<float>;

float BounceOut(float t) {
    // Four parabolas, each half as wide as the previous one.
    constexpr float k_width = 2.75f, k_steepness = k_width * k_width;
    if (t < 1 / k_width) return k_steepness * t * t;
    auto arc = [&](float middle, float height) {
        t -= middle / k_width;
        return k_steepness * t * t + height;
    };
    if (t < 2 / k_width) return arc(1.5f, 0.75f);
    if (t < 2.5f / k_width) return arc(2.25f, 0.9375f);
    return arc(2.625f, 0.984375f);
}

/// The "in" form of each curve; the other forms are derived from it.
float In(Ease curve, float t) {
    switch (curve) {
        case Ease::InQuad: return t * t;
        case Ease::InCubic: return t * t * t;
        case Ease::InQuart: return t * t * t * t;
        case Ease::InQuint: return t * t * t * t * t;
        case Ease::InSine: return 1 - std::cos(t * k_pi / 2);
        case Ease::InExpo: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
        case Ease::InBounce: return 1 - BounceOut(1 - t);
        case Ease::InBack: return t * t * (2.70158f * t - 1.70158f);
        case Ease::InElastic:
            if (t <= 0 || t >= 1) return t;
            return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * k_pi / 0.3f);
        default: return t;
    }
}

float Springing(float t) {
    float swing = std::sin(t * k_pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f);
    return (swing + t) * (1 + 1.2f * (1 - t));
}
}  // namespace

float Eased(Ease ease, float t) {
    if (!(t > 0)) return 0;
    if (t >= 1) return ease == Ease::Punch ? 0 : 1;
    if (ease == Ease::Linear) return t;
    if (ease == Ease::Spring) return Springing(t);
    if (ease == Ease::Punch) return std::exp2(-10 * t) * std::sin(t * 2 * k_pi / 0.3f);
    int index = int(ease) - int(Ease::InQuad);
    Ease curve = Ease(int(Ease::InQuad) + index / 3 * 3);
    switch (index % 3) {
        case 0: return In(curve, t);
        case 1: return 1 - In(curve, 1 - t);
        default: return t < 0.5f ? In(curve, 2 * t) / 2 : 1 - In(curve, 2 - 2 * t) / 2;
    }
}
