#pragma once
#include "creatures/Being.h"

/// A dragon.
class Monster : public Being {
public:
    struct Statics {
        List<Ref<Monster>> ActiveMonsters;  // those out and about in the present area
    };
    static Statics& S() { return Static<Statics>(); }
};
