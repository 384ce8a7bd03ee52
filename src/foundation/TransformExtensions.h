#pragma once
#include "engine/core/Node.h"
#include "engine/core/Scene.h"

/// What is done with all direct children of a node, the last one first.
struct TransformExtensions {
    template <class F>
    static void ForEachChild(Ref<Node> node, F visit) {
        List<Ref<Node>> children = node->Children();
        for (int i = children.Count(); i-- > 0;) visit(children[i]);
    }
    static void DestroyChildren(Ref<Node> node) {
        ForEachChild(node, [](Ref<Node> child) { DestroyNow(child); });
    }
    static void SetChildrenActive(Ref<Node> node, bool isActive) {
        ForEachChild(node, [=](Ref<Node> child) { child->SetActive(isActive); });
    }
    static void ResetToOrigin(Ref<Node> node) {
        node->SetPosition({});
        node->SetRotation({});
        node->SetLocalScale({1, 1, 1});
    }
};

struct VectorExtensions {
    static bool IsInRange(Vector3 a, Vector3 b, float range) {
        Vector3 way = b - a;
        return way.x * way.x + way.y * way.y + way.z * way.z <= range * range;
    }
};
