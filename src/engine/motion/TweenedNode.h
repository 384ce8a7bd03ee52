#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Node.h"

/// What the tweens of one node share. Each property is split into its rest value, without any swinging
/// tweens, and the sum of their swings; so several can add up, and one that swings back leaves no trace.
class TweenedNode {
public:
    enum Property { Position, Scale, Angle };  // the angle is around z, in degrees, stored in `z`
    struct Value {
        Vector3 rest, swing;
        int swinging = 0;  // number of tweens that contribute to the swing
    };

    explicit TweenedNode(Ref<Node> node) : node(node) {}

    /// The property's current value. Changes made by the game's code since the last `Write` shift the rest
    /// position, or set the rest scale or angle.
    Value& Read(Property property);
    void Write(Property property);
    /// For a tween that has stopped swinging: its part is added to the rest value.
    void Settle(Property property, Vector3 part);

    Ref<Node> node;
    std::vector<uint32_t> tweens;         // their ids, in order of creation
    int scaling = 0;                      // how many of them scale
    std::vector<Ref<Component>> resting;  // they resume when no tweens are left

private:
    struct Known {
        bool isKnown = false;
        Value value;
        Vector3 written;  // for the angle, see below
    };
    Known m_known[3];
    Quaternion m_writtenRotation;
    Quaternion m_tilt;  // the rotation without its angle around z
};
