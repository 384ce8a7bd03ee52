#pragma once
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

struct FCUtils {
    /// One of the chests that gems open.
    static bool IsGemLockedChest(Ref<DrawnObject> object) {
        return object->HasCategory(CategoryID::EggChests) || object->HasCategory(CategoryID::NestVaults);
    }
    /// Reports it to the analytics if it is such a chest: "get", "unlock", "sell" or "destroy".
    static void ReportChest(const char* type, Ref<DrawnObject> object);
};

/// Dragons first, then by points, highest first.
struct Comparer_SortForTakeHomeFromLevel {
    static int Compare(const DrawnObject& a, const DrawnObject& b) {
        bool isDragonA = bool(a.AsMonster()), isDragonB = bool(b.AsMonster());
        if (isDragonA != isDragonB) return isDragonA ? -1 : 1;
        return b.Definition->CreationScore - a.Definition->CreationScore;
    }
};
