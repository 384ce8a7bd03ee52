#pragma once
#include "engine/core/ComponentType.h"
#include "engine/core/Node.h"
#include "engine/core/Ref.h"

class CancelToken;

/// A part of a node that gives it a behaviour. Hooks are public, so that the engine can see which ones a
/// class overrides; only the engine calls them, each call under a guard that reports exceptions and goes on.
class Component : public Object {
public:
    virtual void Awake() {}     // once, when the node is first active
    virtual void OnEnable() {}  // each time it comes on: enabled, on an active node
    virtual void Start() {}     // once, before the first update
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    /// Called while it is on, when its node goes out of sight or comes back. Must not change the tree.
    virtual void OnSight(bool /*isInSight*/) {}
    /// Called when its node changes layer, or moves after `Node::TellNextMove`. Must not change the tree.
    virtual void OnMoved() {}
    /// The fields that templates set. A class without its own list uses its base's.
    static void Describe(Fields<Component>&) {}

    /// The node it belongs to; none once it is destroyed.
    Ref<Node> GetNode() const { return m_node; }
    const ComponentType& GetType() const { return *m_type; }
    /// Its own flag, whatever the node's state.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    /// Enabled on an active node: what makes it update.
    bool IsOn() const { return m_isOn; }
    /// Whether `Update` is called while it is on. Switching the component off resets this to true.
    void SetUpdating(bool updating);
    /// Destroyed, or itself marked for destruction.
    bool IsLeaving() const { return m_isLeaving; }

    template <class T>
    Ref<T> AddComponent() const {
        return Owner().AddComponent<T>();
    }
    template <class T>
    Ref<T> GetComponent() const {
        return Owner().GetComponent<T>();
    }
    template <class T>
    Ref<T> GetComponentInChildren(bool withInactive = false) const {
        return Owner().GetComponentInChildren<T>(withInactive);
    }
    template <class T>
    List<Ref<T>> GetComponentsInChildren(bool withInactive = false) const {
        return Owner().GetComponentsInChildren<T>(withInactive);
    }
    template <class T>
    Ref<T> GetComponentInParent() const {
        return Owner().GetComponentInParent<T>();
    }

    /// Cancels waits once this component is destroyed.
    CancelToken GetDestroyToken() const;
    /// The same, and also once it is switched off; if it is off already, the next time it is. For work
    /// that `OnEnable` begins.
    CancelToken WhileOn() const;

protected:
    Component() = default;

private:
    friend class Node;
    friend class World;

    Node& Owner() const {
        if (!m_node) [[unlikely]]
            ThrowNone(typeid(Node).name());
        return *m_node;
    }

    Node* m_node = nullptr;
    const ComponentType* m_type = nullptr;
    uint32_t m_updateSlot = 0, m_lateUpdateSlot = 0;  // places in the world's update lists
    bool m_enabled = true;
    bool m_isOn = false;
    bool m_isAwake = false;
    bool m_isStarted = false;
    bool m_waitsForStart = false;
    bool m_isLeaving = false;
    bool m_isResting = false;  // not updated while it is on
    int m_timesOff = 0;        // how often it was switched off
};

#include "engine/core/NodeQueries.h"
