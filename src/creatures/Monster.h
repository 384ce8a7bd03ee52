#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"

/// A dragon.
class Monster : public Component {
public:
    struct Statics {
        List<Ref<Monster>> ActiveMonsters;  // those out and about in the present area
    };
    static Statics& S() { return Static<Statics>(); }
};
