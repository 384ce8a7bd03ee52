#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Static.h"

/// The components that update, by place in the frame and then by age. Sleeping ones cost nothing, and one
/// switched on while the list runs is still called in that run if its place hasn't been passed.
class UpdateList {
public:
    explicit UpdateList(uint32_t Component::*slot) : m_slot(slot) {}
    void Add(Component& component);
    void Remove(Component& component);
    void Switch(Component& component, bool on);
    void Run(void (*call)(Component&));
    /// Closes the gaps that destroyed components left. Must not be called while the list runs.
    void Compact();

private:
    struct Bucket {
        std::vector<Component*> places;
        std::vector<uint64_t> on;
        int gaps = 0;
    };
    std::map<int, Bucket> m_buckets;
    uint32_t Component::*m_slot;
};

/// Holds all nodes, the loaded scene's and those kept across scenes, and calls into their components.
class World {
public:
    World();
    ~World();
    static World& Get() { return Static<World>(); }

    Node* SceneRoot() const { return m_scene; }
    Node* KeptRoot() const { return m_kept; }
    /// Prototypes of templates are kept below it; they never wake.
    Node* TemplateRoot() const { return m_templates; }

    // Frame steps.
    void StartAll();
    void UpdateAll();
    void LateUpdateAll();
    void DestroyMarked();

    Component* Attach(Node& node, const ComponentType& type);  // asleep until Wake
    void Wake(Component& component);
    void Refresh(Component& component);  // call it after a change of the component's flag or its node's state
    void SetUpdating(Component& component, bool updating);
    void ChangeActive(Node& node);

    void Mark(Node& node);
    void Mark(Component& component);
    void DestroyTree(Node& node);
    void DestroyOne(Component& component);
    /// Destroys the scene's nodes but not the kept ones, and everything that is marked.
    void ClearScene();
    void Clear();

private:
    void SetOn(Component& component, bool on);
    void SwitchUpdates(Component& component, bool on);
    void End(Component& component);
    void EndTree(Node& node);
    void FreeDestroyed();

    Node* m_scene;
    Node* m_kept;
    Node* m_templates;
    UpdateList m_updates{&Component::m_updateSlot};
    UpdateList m_lateUpdates{&Component::m_lateUpdateSlot};
    std::vector<Ref<Component>> m_starting;
    size_t m_nextToStart = 0;
    std::vector<Ref<Node>> m_leavingNodes;
    std::vector<Ref<Component>> m_leavingComponents;
    /// Their memory is kept until the end of the frame: one may have been destroyed by its own hook.
    std::vector<const Object*> m_destroyed;
};

/// Makes a call into a component; a failure is reported with the node's path, and the caller carries on.
template <class F>
bool Guarded(const Component& component, const char* what, F call) {
    try {
        call();
        return true;
    } catch (...) {
        void ReportComponentError(const Component&, const char*);
        ReportComponentError(component, what);
        return false;
    }
}
