#pragma once
#include <string>
#include <vector>

#include "engine/core/Bindings.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Node.h"
#include "engine/drawing/Sprite.h"
#include "engine/motion/Ease.h"

/// A value at a moment, and how it changes towards the next one.
template <class T>
struct AnimationKey {
    float at = 0;  // seconds
    T value{};
    Ease ease = Ease::Linear;

    static void Describe(Fields<AnimationKey>& fields) {
        fields.Add("at", &AnimationKey::at)
            .Add("value", &AnimationKey::value)
            .Add("ease", &AnimationKey::ease);
    }
};

/// What a clip does to one node. Lists without keys leave their property unchanged.
struct AnimationTrack {
    Ref<Node> node;
    std::vector<AnimationKey<Vector2>> position, scale;  // local; z is kept
    std::vector<AnimationKey<Vector3>> rotation;         // local angles
    std::vector<AnimationKey<float>> alpha;
    std::vector<AnimationKey<Ptr<Sprite>>> sprite;  // these two change abruptly at their keys
    std::vector<AnimationKey<bool>> visible;

    void Apply(float time) const;
    float Length() const;
    static void Describe(Fields<AnimationTrack>& fields);
};

struct AnimationEvent {
    float at = 0;
    Bindings call;
    static void Describe(Fields<AnimationEvent>& fields);
};

struct AnimationClip {
    std::string name;
    std::string trigger;  // starts the clip; may be empty
    float seconds = 0;    // 0: until its last key or event
    bool loop = false;
    std::string next;  // the clip to play next; may be empty
    std::vector<AnimationTrack> tracks;
    std::vector<AnimationEvent> events;

    float Length() const;
    static void Describe(Fields<AnimationClip>& fields);
};
