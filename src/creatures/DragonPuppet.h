#pragma once
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

class DrawnObject;
class Sprite;

/// Moves the pieces of a dragon on their pins. On its way it rises and beats its wings; at rest they are
/// folded, and it breathes, sways its tail and looks about.
class DragonPuppet : public Component {
public:
    /// Of the whole dragon, for menus. These pictures are the largest of all, so nobody waits for them before
    /// the board is shown: they load a little later.
    Ptr<Sprite> Picture() const;
    void Start() override;
    void Update() override;
    static void Describe(Fields<DragonPuppet>& fields);

private:
    struct Piece {
        Ref<Node> node;
        Vector3 place;  // in the template
    };
    Task<> LoadPictureSoon();
    float Speed();
    /// Seen from behind, what was in front would be in the back.
    void KeepOrder();

    SpriteName m_picture;
    Ref<Node> m_tail, m_wing, m_farWing, m_head, m_eyelid, m_shadow;
    std::vector<Piece> m_pieces;
    Ref<DrawnObject> m_dragon;
    Vector2 m_lastPlace;
    float m_height = 0;  // 0 on the ground, 1 in full flight
    float m_beat = 0, m_breath = 0;
    bool m_isTurned = false;
};
