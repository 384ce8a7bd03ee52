#pragma once
#include <bit>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <optional>

#include "engine/core/Node.h"
#include "engine/core/Scene.h"

/// Operations on all direct children of a node, last one first.
struct TransformExtensions {
    template <class F>
    static void ForEachChild(Ref<Node> node, F visit) {
        List<Ref<Node>> children = node->Children();
        for (int i = children.Count(); i-- > 0;) visit(children[i]);
    }
    static void DestroyChildren(Ref<Node> node) {
        ForEachChild(node, [](Ref<Node> child) { DestroyNow(child); });
    }
    static void SetChildrenActive(Ref<Node> node, bool isActive) {
        ForEachChild(node, [=](Ref<Node> child) { child->SetActive(isActive); });
    }
    static void ResetToOrigin(Ref<Node> node) {
        node->SetPosition({});
        node->SetRotation({});
        node->SetLocalScale({1, 1, 1});
    }
};

struct Vector3Extensions {
    static bool IsInRange(Vector3 a, Vector3 b, float range) {
        Vector3 way = b - a;
        return way.x * way.x + way.y * way.y + way.z * way.z <= range * range;
    }
    /// Replaces some of its coordinates.
    static Vector3 With(Vector3 v, std::optional<float> x, std::optional<float> y = {},
                        std::optional<float> z = {}) {
        return {x.value_or(v.x), y.value_or(v.y), z.value_or(v.z)};
    }
    static Vector3 Plus(Vector3 v, float x, float y = 0, float z = 0) { return v + Vector3(x, y, z); }
};

struct MathExtensions {
    /// In degrees clockwise from straight up.
    static float Angle(Vector2 way) { return std::atan2(way.x, way.y) * k_degreesPerRadian; }
    /// The direction as a vector of length 1; degrees are counterclockwise from the right.
    static Vector2 Unit(float degrees) {
        float angle = degrees / k_degreesPerRadian;
        return {std::cos(angle), std::sin(angle)};
    }
    static bool IsPowerOfTwo(uint32_t number) { return std::has_single_bit(number); }

private:
    static constexpr float k_degreesPerRadian = 180 / std::numbers::pi_v<float>;
};
