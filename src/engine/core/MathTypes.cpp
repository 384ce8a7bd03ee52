#include "engine/core/MathTypes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
}  // namespace

float Vector2::Length() const {
    return std::sqrt(SquaredLength());
}
Vector2 Vector2::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vector2{};
}
float Vector3::Length() const {
    return std::sqrt(SquaredLength());
}
Vector3 Vector3::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vector3{};
}

Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Quaternion Quaternion::FromAngles(Vector3 degrees) {
    constexpr float half = std::numbers::pi_v<float> / 360;
    auto about = [&](float angle) { return std::pair(std::sin(angle * half), std::cos(angle * half)); };
    if (degrees.x == 0 && degrees.y == 0) {  // like most rotations on the board
        auto [sz, cz] = about(degrees.z);
        return {0, 0, sz, cz};
    }
    auto [sx, cx] = about(degrees.x);
    auto [sy, cy] = about(degrees.y);
    auto [sz, cz] = about(degrees.z);
    return Quaternion{0, sy, 0, cy} * Quaternion{sx, 0, 0, cx} * Quaternion{0, 0, sz, cz};
}

Vector3 Quaternion::Angles() const {
    constexpr float toDegrees = 180 / std::numbers::pi_v<float>;
    float sine = 2 * (w * x - y * z);
    Vector3 angles;
    if (std::abs(sine) > 0.99999f) {  // looking straight up or down: y and z turn about the same axis
        angles = {std::copysign(90.f, sine), 2 * std::atan2(y, w) * toDegrees, 0};
    } else {
        angles = {std::asin(sine) * toDegrees,
                  std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * toDegrees,
                  std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * toDegrees};
    }
    for (float* angle : {&angles.x, &angles.y, &angles.z}) {
        if (*angle < -1e-4f) *angle += 360;
        *angle = std::max(*angle, 0.f);
    }
    return angles;
}

Vector3 Quaternion::Rotate(Vector3 v) const {
    Vector3 axis(x, y, z);
    Vector3 t = Cross(axis, v) * 2;
    return v + t * w + Cross(axis, t);
}

bool Bounds::Contains(Vector3 p) const {
    return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z;
}
bool Bounds::Intersects(const Bounds& o) const {
    return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y && min.z <= o.max.z &&
           max.z >= o.min.z;
}
void Bounds::Include(Vector3 p) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
}
void Bounds::Include(const Bounds& other) {
    Include(other.min);
    Include(other.max);
}

Matrix Matrix::From(Vector3 position, Quaternion rotation, Vector3 scale) {
    if (rotation.IsNone()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    return {rotation.Rotate({scale.x, 0, 0}), rotation.Rotate({0, scale.y, 0}),
            rotation.Rotate({0, 0, scale.z}), position};
}

Matrix Matrix::Inverse() const {
    auto dot = [](Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    float determinant = dot(x, Cross(y, z));
    Matrix result{{0, 0, 0}, {0, 0, 0}, {0, 0, 0}, {}};
    if (determinant == 0 || !std::isfinite(determinant)) return result;
    Vector3 rows[] = {Cross(y, z) / determinant, Cross(z, x) / determinant, Cross(x, y) / determinant};
    result.x = {rows[0].x, rows[1].x, rows[2].x};
    result.y = {rows[0].y, rows[1].y, rows[2].y};
    result.z = {rows[0].z, rows[1].z, rows[2].z};
    result.origin = -result.Direction(origin);
    return result;
}

Bounds Matrix::Box(const Bounds& box) const {
    Vector3 center = Point(box.Center());
    Vector3 half = box.Size() * 0.5f;
    Vector3 reach(std::abs(x.x) * half.x + std::abs(y.x) * half.y + std::abs(z.x) * half.z,
                  std::abs(x.y) * half.x + std::abs(y.y) * half.y + std::abs(z.y) * half.z,
                  std::abs(x.z) * half.x + std::abs(y.z) * half.y + std::abs(z.z) * half.z);
    return {center - reach, center + reach};
}

int ToInt(double value) {
    if (std::isnan(value)) return 0;
    return int(std::clamp(value, -2147483648.0, 2147483647.0));
}
int RoundToInt(double value) {
    return ToInt(std::nearbyint(value));
}
