#pragma once
#include <cmath>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"

/// A range of floats, both ends included.
struct RangeF {
    float Min = 0, Max = 0;

    float Span() const { return std::abs(Max - Min); }
    float Midpoint() const { return Min + (Max - Min) * 0.5f; }
    float Random() const;
    float GetValueAtPercentOfRange(float p) const { return Min + (Max - Min) * p; }
    float GetPercentOfRangeAtValue(float v) const { return (v - Min) / Span(); }
    void ClampMinAt(float c) {
        if (c > Min) Min = c;
    }
    bool Contains(float f) const { return Min <= f && f <= Max; }
    float ClampF(float f) const { return f < Min ? Min : f > Max ? Max : f; }
    std::string ToString() const;
    friend bool operator==(RangeF, RangeF) = default;
};

/// A range of whole numbers: `Random` includes the maximum, `Contains` does not.
struct RangeI {
    int Min = 0, Max = 0;

    float Midpoint() const { return float(Min) + float(Max - Min) * 0.5f; }
    int GetValueAtPercentOfRange(float p) const { return Min + ToInt(float(Max - Min) * p); }
    bool Contains(int v) const { return Min <= v && v < Max; }
    int Random() const;
    std::string ToString() const;
    std::string ToReadableString() const;
    friend bool operator==(RangeI, RangeI) = default;
};

/// A rectangle in the world; its top is the larger y.
struct UberBounds {
    float Left = 0, Right = 0, Bottom = 0, Top = 0;

    float X() const { return Left + (Right - Left) * 0.5f; }
    float Y() const { return Bottom + (Top - Bottom) * 0.5f; }
    float Width() const { return Right - Left; }
    float Height() const { return Top - Bottom; }
    float HalfWidth() const { return Width() * 0.5f; }
    float HalfHeight() const { return Height() * 0.5f; }
    void CenterOn(float x, float y);
    bool ContainsX(float x) const { return Left <= x && x <= Right; }
    bool ContainsY(float y) const { return Bottom <= y && y <= Top; }
    bool Contains(Vector2 point) const { return ContainsX(point.x) && ContainsY(point.y); }
};

// [2, 5], or 3 for both ends.
VALUE_JSON(RangeF);
VALUE_JSON(RangeI);
