#pragma once
#include <vector>

#include "engine/core/Component.h"

class DrawnObject;

/// Moves the pieces of a dragon on their pins. When it moves, it rises and beats its wings; at rest they are
/// folded, and it breathes, sways its tail and looks about.
class DragonPuppet : public Component {
public:
    void Start() override;
    void Update() override;
    static void Describe(Fields<DragonPuppet>& fields);

private:
    struct Piece {
        Ref<Node> node;
        Vector3 place;  // as in the template
    };
    float Speed();
    /// Seen from behind, the order of front and back pieces would be reversed.
    void KeepOrder();

    Ref<Node> m_tail, m_wing, m_farWing, m_head, m_eyelid, m_shadow;
    std::vector<Piece> m_pieces;
    Ref<DrawnObject> m_dragon;
    Vector2 m_lastPlace;
    float m_height = 0;  // 0 on the ground, 1 in full flight
    float m_beat = 0, m_breath = 0;
    bool m_isTurned = false;
};
