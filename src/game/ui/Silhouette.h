#pragma once
#include <optional>

#include "engine/ui/UiSprite.h"

/// Shows unknown things as a mere silhouette.
inline void ShowKnown(const Ref<UiSprite>& picture, bool isKnown) {
    constexpr Color k_silhouette = Color::FromBytes(0x7d, 0x6a, 0x45);
    if (picture) picture->SetFlat(isKnown ? std::nullopt : std::optional(k_silhouette));
}
