#pragma once
#include <string_view>

#include "engine/core/Component.h"

// Functions that concern the loaded scene as a whole.

/// Marks a component, or a node and everything below it, for destruction. It keeps running until the end of
/// the frame, but leaves its parent's children at once. None and anything already marked are ignored.
void Destroy(Ref<Node> node);
void Destroy(Ref<Component> component);
/// Runs OnDisable and OnDestroy before it returns; from then on every reference equals none.
void DestroyNow(Ref<Node> node);
void DestroyNow(Ref<Component> component);

/// The top nodes of the loaded scene and of those kept across scenes.
List<Ref<Node>> TopNodes();
/// The first active node of that name in the loaded scenes.
Ref<Node> FindNode(std::string_view name);
/// The first component of a class or an interface on an active node of the loaded scenes.
template <class T>
Ref<T> FindComponent() {
    for (Ref<Node> top : TopNodes())
        if (Ref<T> found = top->GetComponentInChildren<T>()) return found;
    return nullptr;
}
template <class T>
List<Ref<T>> FindComponents(bool withInactive = false) {
    List<Ref<T>> found;
    for (Ref<Node> top : TopNodes()) found.AddRange(top->GetComponentsInChildren<T>(withInactive));
    return found;
}
