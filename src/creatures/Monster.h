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

    /// There are dragons, and all of them are in their homes.
    static bool AllMonstersAlseep();

    int m_workCapacityInitial = 0, m_workCapacityLeft = 0;  // what it does before it must sleep
    static int GetTotalWorkCapacity() { return SumOf(&Monster::m_workCapacityInitial); }
    static int GetTotalRemainingWorkCapacity() { return SumOf(&Monster::m_workCapacityLeft); }
    /// Earned in the camp, when it was last saved.
    static int TryGetCampTotalStars();

private:
    static int SumOf(int Monster::*field) {
        int sum = 0;
        for (const Ref<Monster>& dragon : S().ActiveMonsters)
            if (dragon) sum += dragon.Get()->*field;
        return sum;
    }
};
