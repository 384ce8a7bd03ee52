#pragma once
#include "creatures/Being.h"
#include "engine/core/Static.h"

/// A dragon.
class Monster : public Being {
public:
    struct Statics {
        List<Ref<Monster>> ActiveMonsters;  // those out and about in the present area
    };
    static Statics& S() { return SceneStatic<Statics>(); }
};
