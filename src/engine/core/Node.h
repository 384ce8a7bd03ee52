#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ComponentType.h"
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

class Component;

/// An object of the scene: a place in the tree, a transform, and the components that make it something.
class Node final : public Object {
public:
    /// Creates an active node as the last child of the parent, or of the scene.
    static Ref<Node> Create(std::string_view name, Ref<Node> parent = {});
    /// The same, switched off, so that it can be set up before any of it wakes.
    static Ref<Node> CreateInactive(std::string_view name, Ref<Node> parent = {});

    const std::string& Name() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; }
    /// "Root/Kid/Deep", for logs.
    std::string Path() const;

    bool IsActiveSelf() const { return m_isActiveSelf; }
    bool IsActiveInTree() const { return m_isActive; }
    /// Runs OnDisable, or Awake and OnEnable, for the whole subtree before it returns.
    void SetActive(bool active);
    bool IsLeaving() const { return m_isLeaving; }

    /// Out of sight, a node and all below it stay active, but what only serves the screen rests: drawing,
    /// touches, anchors. Scroll lists do this with their far cells. A new parent puts the node in sight.
    void SetInSight(bool isInSight);
    bool IsInSight() const;  // itself and everything above it

    int Layer() const { return m_layer; }  // 0 to 31
    void SetLayer(int layer);
    void SetLayerInTree(int layer);

    /// None for a node at the top of the scene.
    Ref<Node> Parent() const;
    /// Moves the node to the end of another parent's children; none means the scene itself.
    void SetParent(Ref<Node> parent, bool keepWorldTransform = true);
    bool IsBelow(Ref<Node> ancestor) const;  // also true for the node itself
    int ChildCount() const { return m_childCount; }
    Ref<Node> Child(int index) const;
    List<Ref<Node>> Children() const;
    int ChildIndex() const;
    void SetChildIndex(int index);
    /// A child by name, or a deeper node by path; inactive ones too. "." and ".." work as in a folder.
    Ref<Node> Find(std::string_view path) const;
    /// Keeps the node and everything below it when scenes change.
    void KeepAcrossScenes();

    Vector3 LocalPosition() const { return m_position; }
    Quaternion LocalRotation() const { return m_rotation; }
    Vector3 LocalAngles() const { return m_rotation.Angles(); }
    Vector3 LocalScale() const { return m_scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalAngles(Vector3 degrees) { SetLocalRotation(Quaternion::FromAngles(degrees)); }
    void SetLocalScale(Vector3 scale);
    Vector3 Position() const { return WorldMatrix().origin; }
    Quaternion Rotation() const;
    Vector3 WorldScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    const Matrix& WorldMatrix() const;
    Vector3 ToWorld(Vector3 local) const { return WorldMatrix().Point(local); }
    Vector3 ToLocal(Vector3 world) const { return WorldMatrix().Inverse().Point(world); }
    /// Changes whenever the world transform may have changed.
    uint32_t TransformVersion() const;
    /// Makes the node tell its components, once, when its world transform may next have changed.
    void TellNextMove();

    /// On an active node, Awake and OnEnable run inside the call.
    template <class T>
    Ref<T> AddComponent() {
        return static_cast<T*>(AddComponent(ComponentTypeOf<T>()));
    }
    Component* AddComponent(const ComponentType& type);

    /// The first component of a class or an interface.
    template <class T>
    Ref<T> GetComponent() const;
    /// The node itself first, then depth first.
    template <class T>
    Ref<T> GetComponentInChildren(bool withInactive = false) const;
    template <class T>
    List<Ref<T>> GetComponents() const;
    template <class T>
    List<Ref<T>> GetComponentsInChildren(bool withInactive = false) const;
    template <class T>
    Ref<T> GetComponentInParent() const;  // the node itself first
    const std::vector<Component*>& Components() const { return m_components; }

    /// Calls `visit` for this node and all below it, in tree order.
    template <class F>
    void ForEachInTree(bool withInactive, F visit) const {
        if (!withInactive && !m_isActive) return;
        visit(const_cast<Node&>(*this));
        for (int i = 0; i < m_childCount; ++i) m_children[i]->ForEachInTree(withInactive, visit);
    }

private:
    friend class World;
    friend class Component;
    friend class ClonePlan;

    explicit Node(std::string_view name) : m_name(name) {}
    template <class T>
    T* FindPart() const;

    void SetChildSlot(Node* parent, int index);
    void LeaveParent();
    void MarkMoved();
    void TellOfMove();
    void TellOfSight(bool isInSight);

    // Data that a move touches is kept together: thousands of nodes move in each frame.
    mutable bool m_worldIsOld = true;
    bool m_tellsMove = false;
    bool m_isActive = false;
    bool m_isActiveSelf = true;
    bool m_isLeaving = false;
    bool m_isOutOfSight = false;
    bool m_isRoot = false;  // the root of a scene, which callers see as none
    uint8_t m_layer = 0;
    uint32_t m_transformVersion = 1;
    std::vector<Node*> m_children;  // after the first m_childCount come those marked to be destroyed
    Vector3 m_position, m_scale{1, 1, 1};
    Quaternion m_rotation;
    mutable Matrix m_world;
    Node* m_parent = nullptr;
    int m_childCount = 0;
    std::vector<Component*> m_components;
    std::string m_name;
};

#include "engine/core/Component.h"  // needed by the queries by type
