#pragma once
#include "engine/core/EngineRandom.h"
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"

/// Random choices that are only for show: they don't affect the draws that decide the game.
struct RandomExtensions {
    /// An element of a list, which must not be empty.
    template <class T>
    static T Random(const List<T>& list) {
        return list[EngineRandom::Int(0, list.Count())];
    }
    /// In place.
    template <class T>
    static void Shuffle(List<T>& list) {
        for (int count = list.Count(); count > 1; --count)
            std::swap(list[EngineRandom::Int(0, count)], list[count - 1]);
    }
    static Vector2 RandomPoint(const Bounds& area) {
        return {EngineRandom::Float(area.min.x, area.max.x), EngineRandom::Float(area.min.y, area.max.y)};
    }
};
