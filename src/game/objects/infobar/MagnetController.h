#pragma once
#include "engine/core/List.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

/// Brings all objects of a kind, or of its whole family, to the free places round one of them.
struct MagnetController {
    /// Asks, if the player wants that, and tells once what a magnet does.
    static Task<> Start(Ref<DrawnObject> object, bool withChain);
    /// One a frame.
    static Task<> Magnet(Ref<DrawnObject> object, bool withChain);
    /// All that are alive, the object too.
    static List<Ref<DrawnObject>> GetObjectsLike(const DrawnObject& object, bool withChain);
};
