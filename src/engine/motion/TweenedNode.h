#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Node.h"

/// What the tweens of one node share. Each property is split into the rest value, where the node would be
/// without tweens that swing it, and the sum of their swings; so several add up, and one that swings back
/// leaves no trace.
class TweenedNode {
public:
    enum Property { Position, Scale, Angle };  // the angle is about z, in degrees, kept in `z`
    struct Value {
        Vector3 rest, swing;
        int swinging = 0;  // tweens that have a part in the swing
    };

    explicit TweenedNode(Ref<Node> node) : node(node) {}

    /// The property as it is now. What the game's code did since the last `Write` moves the rest position
    /// along, or sets the rest scale or angle.
    Value& Read(Property property);
    void Write(Property property);
    /// A tween is done swinging: its part belongs to the rest value from now on.
    void Settle(Property property, Vector3 part);

    Ref<Node> node;
    std::vector<uint32_t> tweens;         // their ids, in the order of their start
    int scaling = 0;                      // so many of them scale
    std::vector<Ref<Component>> resting;  // until there are none

private:
    struct Known {
        bool isKnown = false;
        Value value;
        Vector3 written;  // of the angle see below
    };
    Known m_known[3];
    Quaternion m_writtenRotation;
    Quaternion m_tilt;  // the rotation without its angle about z
};
