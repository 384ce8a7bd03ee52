#pragma once
#include "engine/core/Node.h"
#include "engine/core/Scene.h"

struct TransformExtensions {
    /// At once, the last one first.
    static void DestroyChildren(Ref<Node> node) {
        List<Ref<Node>> children = node->Children();
        for (int i = children.Count(); i-- > 0;) DestroyNow(children[i]);
    }
};
