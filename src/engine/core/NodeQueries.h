#pragma once
// The bodies of Node's queries by type, which need Component's definition.
#include "engine/core/Component.h"
#include "engine/core/Node.h"

template <class T>
T* Node::FindPart() const {
    for (Component* component : m_components) {
        if (component->IsLeaving()) continue;
        ptrdiff_t offset = component->GetType().OffsetOf<T>(component);
        if (offset >= 0) return reinterpret_cast<T*>(reinterpret_cast<char*>(component) + offset);
    }
    return nullptr;
}

template <class T>
Ref<T> Node::GetComponent() const {
    return FindPart<T>();
}

template <class T>
Ref<T> Node::GetComponentInChildren(bool withInactive) const {
    if (!withInactive && !m_isActive) return nullptr;
    if (T* found = FindPart<T>()) return found;
    for (int i = 0; i < m_childCount; ++i)
        if (Ref<T> found = m_children[i]->GetComponentInChildren<T>(withInactive)) return found;
    return nullptr;
}

template <class T>
List<Ref<T>> Node::GetComponents() const {
    List<Ref<T>> found;
    for (Component* component : m_components) {
        if (component->IsLeaving()) continue;
        ptrdiff_t offset = component->GetType().OffsetOf<T>(component);
        if (offset >= 0) found.Add(reinterpret_cast<T*>(reinterpret_cast<char*>(component) + offset));
    }
    return found;
}

template <class T>
List<Ref<T>> Node::GetComponentsInChildren(bool withInactive) const {
    List<Ref<T>> found;
    ForEachInTree(withInactive, [&](Node& node) { found.AddRange(node.GetComponents<T>()); });
    return found;
}

template <class T>
Ref<T> Node::GetComponentInParent() const {
    for (const Node* node = this; node; node = node->m_parent)
        if (T* found = node->FindPart<T>()) return found;
    return nullptr;
}
