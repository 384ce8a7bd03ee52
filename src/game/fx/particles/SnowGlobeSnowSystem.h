#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/List.h"

class SnowGlobeSnowSystem;

/// One flake in a snow globe.
class SnowGlobeSnowParticle : public Component {
public:
    void Awake() override;
    void Drift(const SnowGlobeSnowSystem& globe, float seconds);

private:
    void RandomizeVelocity();
    void PickTurn();

    Vector2 m_velocity, m_turn;
    Vector3 m_previousLocalPosition;
};

/// Snow that swirls up when its globe is moved.
class SnowGlobeSnowSystem : public Component {
public:
    void Start() override;
    void Update() override;
    float GlobeRadius() const { return m_globeRadius; }
    bool WasShaken() const { return m_wasShaken; }
    static void Describe(Fields<SnowGlobeSnowSystem>& fields);

private:
    static constexpr float m_moveThreshold = 0.02f;  // world units per frame

    Ref<Node> m_sideMarker_left, m_sideMarker_right;  // on the inner edge
    List<Ref<SnowGlobeSnowParticle>> m_snow;
    float m_globeRadius = 0;
    Vector3 m_previousPosition;
    bool m_hasMovement = false, m_wasShaken = false;
};
