#pragma once
#include "engine/core/List.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

/// Pulls all objects of a kind, or of its whole family, to the free places around one of them.
struct MagnetController {
    /// Asks first, unless the player has switched that off, and explains once what a magnet does.
    static Task<> Start(Ref<DrawnObject> object, bool withChain);
    /// Pulls one object per frame.
    static Task<> Magnet(Ref<DrawnObject> object, bool withChain);
    /// All living ones, including the object itself.
    static List<Ref<DrawnObject>> GetObjectsLike(const DrawnObject& object, bool withChain);
};
