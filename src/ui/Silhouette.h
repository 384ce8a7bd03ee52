#pragma once
#include "engine/core/MathTypes.h"

/// What the player doesn't know yet is a shape in this colour (`UiWidget::SetFlat`).
inline constexpr Color k_silhouette = Color::FromBytes(0x7d, 0x6a, 0x45);
