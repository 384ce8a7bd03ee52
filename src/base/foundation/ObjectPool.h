#pragma once
#include <deque>

#include "engine/templates/Template.h"

/// Reusable copies of a template. Idle ones wait, switched off, below a node.
class ObjectPool {
public:
    ObjectPool(Ref<Node> container, Ptr<Template> original, int madeInAdvance)
        : m_container(container), m_original(original) {
        for (int i = 0; i < madeInAdvance; ++i) m_free.push_back(m_original->CreateInactive(m_container));
    }
    /// The one that has waited longest, or a new one if there is none.
    Ref<Node> Request() {
        if (m_free.empty()) m_free.push_back(m_original->CreateInactive(m_container));
        Ref<Node> node = m_free.front();
        m_free.pop_front();
        node->SetActive(true);
        return node;
    }
    template <class T>
    Ref<T> Request() {
        return Request()->template GetComponent<T>();
    }
    void Return(Ref<Node> node) {
        node->SetActive(false);
        node->SetParent(m_container);
        m_free.push_back(node);
    }

private:
    Ref<Node> m_container;
    Ptr<Template> m_original;
    std::deque<Ref<Node>> m_free;
};
