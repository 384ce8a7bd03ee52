#pragma once
#include <cstdint>

/// Vectors count as equal when they are less than a hundred-thousandth apart.
struct Vector2 {
    float x = 0, y = 0;

    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float b) { return {a.x * b, a.y * b}; }
    friend constexpr Vector2 operator*(float b, Vector2 a) { return a * b; }
    friend constexpr Vector2 operator/(Vector2 a, float b) { return {a.x / b, a.y / b}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr Vector2& operator*=(float b) { return *this = *this * b; }
    constexpr float SquaredLength() const { return x * x + y * y; }
    float Length() const;
    /// Length 1 in the same direction; a zero vector stays zero.
    Vector2 Normalized() const;
    friend constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).SquaredLength() < 1e-10f; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr operator Vector2() const { return {x, y}; }

    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float b) { return {a.x * b, a.y * b, a.z * b}; }
    friend constexpr Vector3 operator*(float b, Vector3 a) { return a * b; }
    friend constexpr Vector3 operator/(Vector3 a, float b) { return {a.x / b, a.y / b, a.z / b}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float b) { return *this = *this * b; }
    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const;
    Vector3 Normalized() const;
    friend constexpr bool operator==(Vector3 a, Vector3 b) { return (a - b).SquaredLength() < 1e-10f; }
};
/// Component by component.
constexpr Vector3 Scaled(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

/// A rotation. Equal when their dot product is above 0.999999.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    /// Turns by degrees about z, then x, then y.
    static Quaternion FromAngles(Vector3 degrees);
    /// The angles that make this rotation, each from 0 to 360.
    Vector3 Angles() const;
    Vector3 Rotate(Vector3 v) const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    constexpr bool IsNone() const { return x == 0 && y == 0 && z == 0; }
    friend Quaternion operator*(Quaternion a, Quaternion b);
    friend constexpr bool operator==(Quaternion a, Quaternion b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w > 0.999999f;
    }
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color FromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) {
        return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend constexpr Color operator*(Color p, Color q) {
        return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a};
    }
    friend constexpr bool operator==(Color, Color) = default;
};

/// An axis-aligned box, from its least to its greatest corner. The default one is a point at the origin.
struct Bounds {
    Vector3 min, max;

    constexpr Vector3 Center() const { return (min + max) * 0.5f; }
    constexpr Vector3 Size() const { return max - min; }
    bool Contains(Vector3 point) const;
    bool Intersects(const Bounds& other) const;
    /// Grows to contain a point or another box.
    void Include(Vector3 point);
    void Include(const Bounds& other);
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool Contains(Vector2 p) const {
        return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    friend constexpr bool operator==(Rect, Rect) = default;
};

struct Range {
    float min = 0, max = 0;

    constexpr float At(float share) const { return min + (max - min) * share; }
    friend constexpr bool operator==(Range, Range) = default;
};

/// A transform of place, rotation and size: where the unit vectors and the origin end up.
struct Matrix {
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    static Matrix From(Vector3 position, Quaternion rotation, Vector3 scale);
    constexpr Vector3 Point(Vector3 p) const { return x * p.x + y * p.y + z * p.z + origin; }
    constexpr Vector3 Direction(Vector3 d) const { return x * d.x + y * d.y + z * d.z; }
    friend constexpr Matrix operator*(const Matrix& a, const Matrix& b) {
        return {a.Direction(b.x), a.Direction(b.y), a.Direction(b.z), a.Point(b.origin)};
    }
    /// The inverse; for a matrix that flattens space, one that maps everything to the origin.
    Matrix Inverse() const;
    Bounds Box(const Bounds& box) const;
};

constexpr float Lerp(float from, float to, float share) {
    return from + (to - from) * share;
}
constexpr float Clamp(float value, float min, float max) {
    return value < min ? min : value > max ? max : value;
}
constexpr int Clamp(int value, int min, int max) {
    return value < min ? min : value > max ? max : value;
}
constexpr float Clamp01(float value) {
    return Clamp(value, 0.f, 1.f);
}
constexpr Vector3 Lerp(Vector3 from, Vector3 to, float share) {
    return from + (to - from) * share;
}
constexpr Color Lerp(Color p, Color q, float t) {
    return {Lerp(p.r, q.r, t), Lerp(p.g, q.g, t), Lerp(p.b, q.b, t), Lerp(p.a, q.a, t)};
}
/// The number without its fraction, clamped to the range of int; not-a-number gives 0.
int ToInt(double value);
/// Rounded to the nearest whole number, halves to the even one; clamped as above.
int RoundToInt(double value);
