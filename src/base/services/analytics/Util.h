#pragma once
#include <cmath>
#include <cstdint>

#include "engine/core/MathTypes.h"

/// Small sums of the collector's library.
struct Util {
    /// The four bytes the other way round.
    static uint32_t SwapEndianness(uint32_t value) {
        return value << 24 | (value & 0xff00) << 8 | (value >> 8 & 0xff00) | value >> 24;
    }
    /// The middle of a square cell, in a grid that goes to the right and down from its corner.
    static Vector2 GetPositionForGridIndex(int x, int y, Vector2 topLeft, float size, float spacing) {
        float step = size + spacing;
        return {topLeft.x + size / 2 + float(x) * step, topLeft.y - size / 2 - float(y) * step};
    }
    /// The first and the last of so many places round a middle.
    static int GetMinForRange(float center, int range) {
        return int(std::ceil(center - float(range - 1) / 2));
    }
    static int GetMaxForRange(float center, int range) {
        return int(std::ceil(center + float(range - 1) / 2));
    }
};
