#include "creatures/DragonPuppet.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/objects/Globals.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "objects/merge/DrawnObject.h"

namespace {
constexpr float k_fullFlight = 0.18f;  // how high, in units of the board
constexpr float k_beatsPerSecond = 2.6f, k_breathsPerSecond = 0.33f, k_slowest = 0.15f;
constexpr float k_turn = 6.2832f;
constexpr float k_folded = -34, k_beat = 26;  // degrees of the wings
}  // namespace

void DragonPuppet::Describe(Fields<DragonPuppet>& fields) {
    using T = DragonPuppet;
    fields.Add<&T::m_tail>().Add<&T::m_wing>().Add<&T::m_farWing>();
    fields.Add<&T::m_head>().Add<&T::m_eyelid>().Add<&T::m_shadow>();
}

void DragonPuppet::Start() {
    for (const Ref<Node>& node : {m_tail, m_wing, m_farWing, m_head, m_eyelid, m_shadow})
        if (node) m_pieces.push_back({node, node->LocalPosition()});
    m_dragon = GetComponent<DrawnObject>();
    if (m_dragon) m_lastPlace = m_dragon->Position2D();
    m_breath = Globals::Random(0, k_turn);  // each in its own time
}

float DragonPuppet::Speed() {
    if (!m_dragon || Time::Delta() <= 0) return 0;
    Vector2 way = m_dragon->Position2D() - std::exchange(m_lastPlace, m_dragon->Position2D());
    return way.Length() / Time::Delta();
}

void DragonPuppet::KeepOrder() {
    Quaternion rotation = GetNode()->LocalRotation();
    bool isTurned = rotation.x * rotation.x + rotation.y * rotation.y > 0.5f;  // its back is seen
    if (std::exchange(m_isTurned, isTurned) == isTurned) return;
    for (const Piece& piece : m_pieces)
        if (piece.node)
            piece.node->SetLocalPosition({piece.place.x, piece.place.y, piece.place.z * (isTurned ? -1 : 1)});
}

void DragonPuppet::Update() {
    KeepOrder();
    float seconds = Time::Delta(), goal = Speed() > k_slowest ? 1 : 0;
    m_height += (goal - m_height) * std::min(seconds * 5, 1.f);
    // A float that grows for days would become too coarse.
    m_beat = std::fmod(m_beat + seconds * k_turn * k_beatsPerSecond, k_turn);
    m_breath = std::fmod(m_breath + seconds * k_turn * k_breathsPerSecond, k_turn);
    float beat = std::sin(m_beat) * m_height, late = std::sin(m_beat - 1) * m_height;
    float breath = std::sin(m_breath) * (1 - m_height);

    auto turn = [](const Ref<Node>& piece, float degrees) {
        if (piece) piece->SetLocalAngles({0, 0, degrees});
    };
    float wing = k_folded * (1 - m_height) + k_beat * beat + 3 * breath;
    turn(m_wing, wing);
    turn(m_farWing, -wing);
    turn(m_tail, 5 * breath + 7 * late);
    turn(m_head, 2.5f * breath + 2 * beat);

    float up = k_fullFlight * (m_height + 0.25f * late);
    Vector3 own = GetNode()->LocalPosition();
    GetNode()->SetLocalPosition({own.x, up, own.z});
    if (!m_shadow) return;
    Vector3 below = m_shadow->LocalPosition();
    m_shadow->SetLocalPosition({below.x, -up, below.z});
}
