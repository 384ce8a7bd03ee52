#pragma once
#include "engine/core/Component.h"

/// A flat shape on a node, which can be found by a point in the world, and serves as a frame for icons.
class Collider : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    /// Whether the shape covers a point in the world, at any depth.
    virtual bool Covers(Vector2 world) const = 0;
    /// Its box in the world, with a small depth; up to date after any change, even while it is off.
    virtual Bounds WorldBounds() const = 0;

    Vector2 Offset() const { return m_offset; }
    void SetOffset(Vector2 offset) {
        m_offset = offset;
        ShapeChanged();
    }

protected:
    void ShapeChanged();

    static constexpr float k_halfDepth = 0.05f;
    Vector2 m_offset;  // of its centre, in the node's space

private:
    friend class ColliderList;
    uint32_t m_place = 0;  // its position among the active ones
    uint32_t m_age = 0;
};

class BoxCollider : public Collider {
public:
    bool Covers(Vector2 world) const override;
    Bounds WorldBounds() const override;

    Vector2 Size() const { return m_size; }
    void SetSize(Vector2 size) {
        m_size = size;
        ShapeChanged();
    }

    static void Describe(Fields<BoxCollider>& fields);

private:
    Vector2 m_size{1, 1};
};

/// Always round: uses the larger scale of its node.
class CircleCollider : public Collider {
public:
    bool Covers(Vector2 world) const override;
    Bounds WorldBounds() const override;

    float Radius() const { return m_radius; }
    void SetRadius(float radius) {
        m_radius = radius;
        ShapeChanged();
    }

    static void Describe(Fields<CircleCollider>& fields);

private:
    float WorldRadius() const;
    float m_radius = 0.5f;
};

/// Finds what is under a point on the world plane: active colliders on layers drawn by the game camera, in
/// visible order: the highest sorting layer first, then the lowest z, then the newest.
struct Picking {
    static Ref<Collider> First(Vector2 world);
    static List<Ref<Collider>> All(Vector2 world);
};
