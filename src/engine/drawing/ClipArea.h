#pragma once
#include <optional>

#include "engine/core/MathTypes.h"

/// A part of a node that clips everything below it that asks for this: a clipping panel.
struct IClipArea {
    virtual ~IClipArea() = default;
    /// In the world; none while it doesn't clip.
    virtual std::optional<Rect> ClipArea() const = 0;
};
