#include "engine/picking/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Json.h"
#include "engine/core/Static.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"

/// The active colliders. Their boxes are stored together, so that a search among thousands only checks those
/// near the point closely.
class ColliderList {
public:
    static ColliderList& Get() { return Static<ColliderList>(); }

    void Add(Collider& collider) {
        if (collider.m_age == 0) collider.m_age = ++m_lastAge;
        collider.m_place = uint32_t(m_entries.size());
        m_entries.push_back({&collider, collider.GetNode().Get(), 0, {}, {}});
    }
    void Remove(Collider& collider) {
        m_entries[collider.m_place] = m_entries.back();
        m_entries[collider.m_place].collider->m_place = collider.m_place;
        m_entries.pop_back();
    }
    void Forget(const Collider& collider) { m_entries[collider.m_place].version = 0; }

    template <class F>
    void ForEachAt(Vector2 point, F found) {
        Ref<Camera> camera = Camera::Main();
        uint32_t mask = camera ? camera->Mask() : ~0u;
        for (Entry& entry : m_entries) {
            if (entry.version != entry.node->TransformVersion()) entry.Measure();
            bool isNear = point.x >= entry.min.x && point.x <= entry.max.x && point.y >= entry.min.y &&
                          point.y <= entry.max.y;
            if (isNear && mask >> entry.node->Layer() & 1 && entry.collider->Covers(point))
                found(entry.collider);
        }
    }
    static bool IsBefore(const Collider* a, const Collider* b) {
        int layerA = LayerOf(*a), layerB = LayerOf(*b);
        if (layerA != layerB) return layerA > layerB;
        float depthA = a->GetNode()->Position().z, depthB = b->GetNode()->Position().z;
        return depthA != depthB ? depthA < depthB : a->m_age > b->m_age;
    }

private:
    static int LayerOf(const Collider& collider) {
        auto picture = collider.GetComponent<Renderer>();
        return picture ? picture->SortingLayer() : 0;
    }

    struct Entry {
        Collider* collider;
        const Node* node;
        uint32_t version;  // the node's transform version when the box was measured
        Vector2 min, max;

        void Measure() {
            Bounds box = collider->WorldBounds();
            min = box.min;
            max = box.max;
            version = node->TransformVersion();
        }
    };
    std::vector<Entry> m_entries;
    uint32_t m_lastAge = 0;
};

void Collider::OnEnable() {
    ColliderList::Get().Add(*this);
}
void Collider::OnDisable() {
    ColliderList::Get().Remove(*this);
}
void Collider::ShapeChanged() {
    if (IsOn()) ColliderList::Get().Forget(*this);
}

bool BoxCollider::Covers(Vector2 world) const {
    // The point in the node's own units, times the area of its unit square.
    const Matrix& matrix = GetNode()->WorldMatrix();
    float area = matrix.x.x * matrix.y.y - matrix.x.y * matrix.y.x;
    Vector2 way = world - Vector2(matrix.origin);
    float x = way.x * matrix.y.y - way.y * matrix.y.x - m_offset.x * area;
    float y = way.y * matrix.x.x - way.x * matrix.x.y - m_offset.y * area;
    // A shape seen from the side has no area and covers nothing.
    return std::abs(x) * 2 <= m_size.x * std::abs(area) && std::abs(y) * 2 <= m_size.y * std::abs(area) &&
           area != 0;
}

Bounds BoxCollider::WorldBounds() const {
    Vector2 half = m_size / 2;
    Bounds box = GetNode()->WorldMatrix().Box({Vector3(m_offset - half), Vector3(m_offset + half)});
    box.min.z -= k_halfDepth;
    box.max.z += k_halfDepth;
    return box;
}

void BoxCollider::Describe(Fields<BoxCollider>& fields) {
    fields.Add("offset", &BoxCollider::m_offset).Add("size", &BoxCollider::m_size);
}

float CircleCollider::WorldRadius() const {
    const Matrix& matrix = GetNode()->WorldMatrix();
    return m_radius * std::max(Vector2(matrix.x).Length(), Vector2(matrix.y).Length());
}

bool CircleCollider::Covers(Vector2 world) const {
    float radius = WorldRadius();
    return (world - Vector2(GetNode()->ToWorld(m_offset))).SquaredLength() < radius * radius;
}

Bounds CircleCollider::WorldBounds() const {
    Vector3 center = GetNode()->ToWorld(m_offset), reach(WorldRadius(), WorldRadius(), k_halfDepth);
    return {center - reach, center + reach};
}

void CircleCollider::Describe(Fields<CircleCollider>& fields) {
    fields.Add("offset", &CircleCollider::m_offset).Add("radius", &CircleCollider::m_radius);
}

Ref<Collider> Picking::First(Vector2 world) {
    Collider* first = nullptr;
    ColliderList::Get().ForEachAt(world, [&](Collider* collider) {
        if (!first || ColliderList::IsBefore(collider, first)) first = collider;
    });
    return first;
}

List<Ref<Collider>> Picking::All(Vector2 world) {
    std::vector<Collider*> found;
    ColliderList::Get().ForEachAt(world, [&](Collider* collider) { found.push_back(collider); });
    std::sort(found.begin(), found.end(), ColliderList::IsBefore);
    return List<Ref<Collider>>(std::vector<Ref<Collider>>(found.begin(), found.end()));
}
