#pragma once
#include <cmath>
#include <cstdint>

#include "engine/core/MathTypes.h"

/// Small calculations of the collector's library.
struct Util {
    /// Reverses the order of the four bytes.
    static uint32_t SwapEndianness(uint32_t value) {
        return value << 24 | (value & 0xff00) << 8 | (value >> 8 & 0xff00) | value >> 24;
    }
    /// The middle of a square cell, in a grid that extends right and down from its corner.
    static Vector2 GetPositionForGridIndex(int x, int y, Vector2 topLeft, float size, float spacing) {
        float step = size + spacing;
        return {topLeft.x + size / 2 + float(x) * step, topLeft.y - size / 2 - float(y) * step};
    }
    /// The first and the last of this many places around a middle.
    static int GetMinForRange(float center, int range) {
        return int(std::ceil(center - float(range - 1) / 2));
    }
    static int GetMaxForRange(float center, int range) {
        return int(std::ceil(center + float(range - 1) / 2));
    }
};
