#pragma once
#include "engine/core/Component.h"

/// A flat shape on a node that can be found by a point of the world, and measured as a frame for icons.
class Collider : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    /// Whether the shape covers a point of the world, whatever its depth.
    virtual bool Covers(Vector2 world) const = 0;
    /// Its box in the world, with a small depth; right at once after any change, also while it is off.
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
    uint32_t m_place = 0;  // among those that are on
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

/// Stays round: the larger scale of its node counts.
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

/// What lies under a point of the world plane: of the colliders that are on and whose layers the game camera
/// draws, in the order in which they are seen: the highest sorting layer first, then the lowest z, then the
/// newest.
struct Picking {
    static Ref<Collider> First(Vector2 world);
    static List<Ref<Collider>> All(Vector2 world);
};
