#include "fx/particles/SnowGlobeSnowSystem.h"

#include <algorithm>
#include <cmath>

#include "core/objects/Globals.h"
#include "engine/core/Time.h"

namespace {
constexpr float k_velocityCap = 2, k_turnMax = 0.2f, k_gravity = -0.001f, k_chanceOfNewTurn = 0.97f;
constexpr RangeF k_velocityDamp{0, 0.05f}, k_velocityDampHitWall{0.3f, 0.6f}, k_velocityAmp{10, 50};

Vector2 RandomUpTo(float most) {
    float x = Globals::Random(-most, most);
    return {x, Globals::Random(-most, most)};
}
}  // namespace

// ---- The globe ----

void SnowGlobeSnowSystem::Describe(Fields<SnowGlobeSnowSystem>& fields) {
    fields.Add<&SnowGlobeSnowSystem::m_sideMarker_left>().Add<&SnowGlobeSnowSystem::m_sideMarker_right>();
}
void SnowGlobeSnowSystem::Start() {
    m_snow = GetComponentsInChildren<SnowGlobeSnowParticle>(true);
    m_previousPosition = GetNode()->Position();
    if (m_sideMarker_left && m_sideMarker_right)
        m_globeRadius = (m_sideMarker_right->LocalPosition().x - m_sideMarker_left->LocalPosition().x) * 0.5f;
}
void SnowGlobeSnowSystem::Update() {
    Vector3 position = GetNode()->Position(), way = position - m_previousPosition;
    bool movedBefore = m_hasMovement;
    m_hasMovement = std::abs(way.x) >= m_moveThreshold || std::abs(way.y) >= m_moveThreshold;
    m_wasShaken = !m_wasShaken && movedBefore && m_hasMovement;
    m_previousPosition = position;
    for (const Ref<SnowGlobeSnowParticle>& flake : m_snow)
        if (flake) flake->Drift(*this, Time::Delta());
}

// ---- Its flakes ----

void SnowGlobeSnowParticle::Awake() {
    RandomizeVelocity();
    PickTurn();
}
void SnowGlobeSnowParticle::RandomizeVelocity() {
    m_velocity = RandomUpTo(k_velocityCap);
}
void SnowGlobeSnowParticle::PickTurn() {
    m_turn = RandomUpTo(k_turnMax);
}

void SnowGlobeSnowParticle::Drift(const SnowGlobeSnowSystem& globe, float seconds) {
    if (globe.WasShaken()) {
        RandomizeVelocity();
        m_velocity *= k_velocityAmp.Random();
    }
    m_velocity.y += seconds * k_gravity;
    Vector2 place = Vector2(GetNode()->LocalPosition()) + m_velocity;
    m_velocity *= 1 - k_velocityDamp.Random() * seconds;
    m_velocity = {std::clamp(m_velocity.x, -k_velocityCap, k_velocityCap),
                  std::clamp(m_velocity.y, -k_velocityCap, k_velocityCap)};
    place += m_velocity * seconds;
    if (place.Length() >= globe.GlobeRadius()) {
        place = m_previousLocalPosition;
        m_velocity *= -k_velocityDampHitWall.Random() * seconds;
        m_velocity += m_turn * seconds;
        if (Globals::Chance(k_chanceOfNewTurn)) PickTurn();
    }
    m_previousLocalPosition = {place.x, place.y, 0};
    GetNode()->SetLocalPosition(m_previousLocalPosition);
}
