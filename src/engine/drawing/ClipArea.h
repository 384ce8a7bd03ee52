#pragma once
#include <optional>

#include "engine/core/MathTypes.h"

/// A part of a node that cuts off what lies below it and asks for that: a clipping panel.
struct IClipArea {
    virtual ~IClipArea() = default;
    /// In the world; none while it does not clip.
    virtual std::optional<Rect> ClipArea() const = 0;
};
