#include "engine/core/World.h"

#include <bit>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"

void ReportComponentError(const Component& component, const char* what) {
    Ref<Node> node = component.GetNode();
    LogRepeatedError((node ? node->Path() : "(destroyed)") + ", " + component.GetType().name + "." + what +
                     ": " + CurrentErrorText());
}

// The update lists.

void UpdateList::Add(Component& component) {
    Bucket& bucket = m_buckets[component.GetType().order];
    component.*m_slot = uint32_t(bucket.places.size());
    bucket.places.push_back(&component);
    if (bucket.places.size() > bucket.on.size() * 64) bucket.on.push_back(0);
}

void UpdateList::Remove(Component& component) {
    Switch(component, false);
    Bucket& bucket = m_buckets[component.GetType().order];
    bucket.places[component.*m_slot] = nullptr;
    ++bucket.gaps;
}

void UpdateList::Switch(Component& component, bool on) {
    uint32_t slot = component.*m_slot;
    uint64_t bit = uint64_t(1) << (slot % 64);
    uint64_t& word = m_buckets[component.GetType().order].on[slot / 64];
    word = on ? word | bit : word & ~bit;
}

void UpdateList::Run(void (*call)(Component&)) {
    for (auto& [order, bucket] : m_buckets)
        for (size_t word = 0; word < bucket.on.size(); ++word) {
            uint64_t toCome = ~uint64_t(0);
            while (uint64_t due = bucket.on[word] & toCome) {
                int bit = std::countr_zero(due);
                toCome = bit == 63 ? 0 : ~uint64_t(0) << (bit + 1);
                call(*bucket.places[word * 64 + bit]);
            }
        }
}

void UpdateList::Compact() {
    for (auto& [order, bucket] : m_buckets) {
        if (bucket.gaps < 64 || size_t(bucket.gaps) * 2 < bucket.places.size()) continue;
        Bucket dense;
        for (size_t i = 0; i < bucket.places.size(); ++i) {
            if (!bucket.places[i]) continue;
            size_t slot = dense.places.size();
            dense.places.push_back(bucket.places[i]);
            if (slot / 64 == dense.on.size()) dense.on.push_back(0);
            dense.on[slot / 64] |= (bucket.on[i / 64] >> (i % 64) & 1) << (slot % 64);
            bucket.places[i]->*m_slot = uint32_t(slot);
        }
        bucket = std::move(dense);
    }
}

// The world.

World::World() : m_scene(new Node("Scene")), m_kept(new Node("Kept")), m_templates(new Node("Templates")) {
    for (Node* root : {m_scene, m_kept, m_templates}) {
        root->m_isRoot = true;
        root->m_isActive = root != m_templates;
    }
}

World::~World() {
    Clear();
    for (Node* root : {m_scene, m_kept, m_templates}) root->Release();
}

void World::StartAll() {
    // A Start may itself ask for the others to run.
    while (m_nextToStart < m_starting.size()) {
        Component* component = m_starting[m_nextToStart++].Get();
        if (!component) continue;
        component->m_waitsForStart = false;
        if (!component->m_isOn) continue;  // queued again when it is switched on
        component->m_isStarted = true;
        SwitchUpdates(*component, true);
        if (component->m_type->hasStart) Guarded(*component, "Start", [&] { component->Start(); });
    }
    m_starting.clear();
    m_nextToStart = 0;
}

void World::UpdateAll() {
    m_updates.Run([](Component& component) { Guarded(component, "Update", [&] { component.Update(); }); });
}

void World::LateUpdateAll() {
    m_lateUpdates.Run(
        [](Component& component) { Guarded(component, "LateUpdate", [&] { component.LateUpdate(); }); });
}

void World::DestroyMarked() {
    // Whatever hooks mark meanwhile is destroyed too.
    for (size_t i = 0; i < m_leavingNodes.size(); ++i)
        if (Node* node = m_leavingNodes[i].Get()) DestroyTree(*node);
    m_leavingNodes.clear();
    for (size_t i = 0; i < m_leavingComponents.size(); ++i)
        if (Component* component = m_leavingComponents[i].Get()) DestroyOne(*component);
    m_leavingComponents.clear();
    if (!m_leavingNodes.empty()) DestroyMarked();
    FreeDestroyed();
    m_updates.Compact();
    m_lateUpdates.Compact();
}

Component* World::Attach(Node& node, const ComponentType& type) {
    if (!type.make) throw InvalidOperation("a component of type " + type.name + " can't be made");
    if (!node.IsAlive()) ThrowNone(typeid(Node).name());
    Component* component = type.make();
    component->m_node = &node;
    component->m_type = &type;
    node.m_components.push_back(component);
    if (type.hasUpdate) m_updates.Add(*component);
    if (type.hasLateUpdate) m_lateUpdates.Add(*component);
    return component;
}

void World::Wake(Component& component) {
    if (!component.m_node || !component.m_node->m_isActive) return;
    if (!component.m_isAwake) {
        component.m_isAwake = true;
        Guarded(component, "Awake", [&] { component.Awake(); });
    }
    Refresh(component);
}

void World::Refresh(Component& component) {
    if (!component.IsAlive()) return;
    bool on = component.m_enabled && component.m_isAwake && component.m_node->m_isActive;
    if (on != component.m_isOn) SetOn(component, on);
}

void World::SetOn(Component& component, bool on) {
    component.m_isOn = on;
    if (!on) component.m_isResting = false;
    // Before the hooks, as they may switch it back.
    if (component.m_isStarted) SwitchUpdates(component, on);
    if (!on) {
        ++component.m_timesOff;
        Guarded(component, "OnDisable", [&] { component.OnDisable(); });
        return;
    }
    Guarded(component, "OnEnable", [&] { component.OnEnable(); });
    if (!component.IsAlive() || !component.m_isOn || component.m_isStarted || component.m_waitsForStart)
        return;
    const ComponentType& type = *component.m_type;
    if (type.hasStart || type.hasUpdate || type.hasLateUpdate) {
        component.m_waitsForStart = true;
        m_starting.push_back(&component);
    }
}

void World::SwitchUpdates(Component& component, bool on) {
    if (component.m_type->hasUpdate) m_updates.Switch(component, on && !component.m_isResting);
    if (component.m_type->hasLateUpdate) m_lateUpdates.Switch(component, on);
}

void World::SetUpdating(Component& component, bool updating) {
    component.m_isResting = !updating;
    if (component.m_isOn && component.m_isStarted && component.m_type->hasUpdate)
        m_updates.Switch(component, updating);
}

void World::ChangeActive(Node& top) {
    // First the state of all, then the hooks, which may ask for any node's state or change it again.
    std::vector<Ref<Component>> affected;
    auto change = [&](auto& self, Node& node) -> void {
        bool active = node.m_isActiveSelf && node.m_parent && node.m_parent->m_isActive;
        if (active == node.m_isActive) return;
        node.m_isActive = active;
        for (Component* component : node.m_components) affected.push_back(component);
        for (size_t i = 0; i < node.m_children.size(); ++i) self(self, *node.m_children[i]);
    };
    change(change, top);
    for (Ref<Component> reference : affected) {
        Component* component = reference.Get();
        if (!component) continue;
        if (component->m_node->m_isActive)
            Wake(*component);
        else
            Refresh(*component);
    }
}

void World::Mark(Node& node) {
    if (node.m_isLeaving || node.m_isRoot) return;
    node.m_isLeaving = true;
    Node* parent = node.m_parent;
    int from = node.ChildIndex();
    auto place = parent->m_children.begin() + from;
    std::rotate(place, place + 1, parent->m_children.end());
    --parent->m_childCount;
    m_leavingNodes.push_back(&node);
}

void World::Mark(Component& component) {
    if (component.m_isLeaving) return;
    component.m_isLeaving = true;
    m_leavingComponents.push_back(&component);
}

void World::DestroyTree(Node& node) {
    Ref<Node> alive = &node;
    node.m_isActiveSelf = false;
    ChangeActive(node);
    if (!alive) return;
    std::vector<Ref<Component>> components;
    auto collect = [&](auto& self, Node& each) -> void {
        for (Component* component : each.m_components) components.push_back(component);
        for (Node* child : each.m_children) self(self, *child);
    };
    collect(collect, node);
    for (Ref<Component> reference : components)
        if (Component* component = reference.Get(); component && component->m_isAwake) {
            component->m_isAwake = false;  // so that OnDestroy runs only once
            Guarded(*component, "OnDestroy", [&] { component->OnDestroy(); });
        }
    if (!alive) return;
    node.LeaveParent();
    EndTree(node);
}

void World::EndTree(Node& node) {
    std::vector<Node*> children;
    children.swap(node.m_children);
    node.m_childCount = 0;
    for (Node* child : children) EndTree(*child);
    std::vector<Component*> components;
    components.swap(node.m_components);
    for (Component* component : components) End(*component);
    node.m_parent = nullptr;
    node.EndReferences();
    m_destroyed.push_back(&node);
}

void World::DestroyOne(Component& component) {
    Ref<Component> alive = &component;
    component.m_isLeaving = true;
    component.m_enabled = false;
    Refresh(component);
    if (alive && component.m_isAwake) {
        component.m_isAwake = false;
        Guarded(component, "OnDestroy", [&] { component.OnDestroy(); });
    }
    if (!alive) return;
    std::erase(component.m_node->m_components, &component);
    End(component);
}

void World::End(Component& component) {
    if (component.m_type->hasUpdate) m_updates.Remove(component);
    if (component.m_type->hasLateUpdate) m_lateUpdates.Remove(component);
    component.m_isLeaving = true;  // also for those destroyed with their node: a task may ask after a wait
    component.m_node = nullptr;
    component.EndReferences();
    m_destroyed.push_back(&component);
}

void World::FreeDestroyed() {
    while (!m_destroyed.empty())  // a destructor may destroy other objects
        for (const Object* object : std::exchange(m_destroyed, {})) object->Release();
}

void World::ClearScene() {
    while (!m_scene->m_children.empty()) DestroyTree(*m_scene->m_children.front());
    DestroyMarked();
}

void World::Clear() {
    auto isEmpty = [](const Node* root) { return root->m_children.empty(); };
    // A hook may create new nodes; a few rounds are enough for well-behaved ones.
    for (int round = 0; round < 10 && !(isEmpty(m_scene) && isEmpty(m_kept) && isEmpty(m_templates)); ++round)
        for (Node* root : {m_scene, m_kept, m_templates}) {
            std::vector<Ref<Node>> tops(root->m_children.begin(), root->m_children.end());
            for (Ref<Node> top : tops)
                if (top) DestroyTree(*top);
        }
    FreeDestroyed();
}

// The functions that everybody uses.

void Destroy(Ref<Node> node) {
    if (node) World::Get().Mark(*node);
}
void Destroy(Ref<Component> component) {
    if (component) World::Get().Mark(*component);
}
void DestroyNow(Ref<Node> node) {
    if (node) World::Get().DestroyTree(*node);
}
void DestroyNow(Ref<Component> component) {
    if (component) World::Get().DestroyOne(*component);
}

List<Ref<Node>> TopNodes() {
    List<Ref<Node>> tops = World::Get().SceneRoot()->Children();
    tops.AddRange(World::Get().KeptRoot()->Children());
    return tops;
}

Ref<Node> FindNode(std::string_view name) {
    Ref<Node> found;
    for (Ref<Node> top : TopNodes())
        top->ForEachInTree(false, [&](Node& node) {
            if (!found && node.Name() == name) found = &node;
        });
    return found;
}
