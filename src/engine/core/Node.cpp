#include "engine/core/Node.h"

#include <algorithm>

#include "engine/core/World.h"

Ref<Node> Node::CreateInactive(std::string_view name, Ref<Node> parent) {
    Node* node = new Node(name);
    node->m_isActiveSelf = false;
    Node* under = parent ? parent.Get() : World::Get().SceneRoot();
    node->m_layer = parent ? parent->m_layer : 0;
    node->SetChildSlot(under, under->m_childCount);
    return node;
}

Ref<Node> Node::Create(std::string_view name, Ref<Node> parent) {
    Ref<Node> node = CreateInactive(name, parent);
    node->SetActive(true);
    return node;
}

std::string Node::Path() const {
    return m_parent && !m_parent->m_isRoot ? m_parent->Path() + "/" + m_name : m_name;
}

void Node::SetActive(bool active) {
    if (m_isActiveSelf == active || !IsAlive()) return;
    m_isActiveSelf = active;
    World::Get().ChangeActive(*this);
}

void Node::SetInSight(bool isInSight) {
    if (m_isOutOfSight != isInSight) return;
    m_isOutOfSight = !isInSight;
    if (!m_parent || m_parent->IsInSight()) TellOfSight(isInSight);
}

void Node::TellOfSight(bool isInSight) {
    if (!m_isActive) return;
    for (Component* component : m_components)
        if (component->m_isOn) component->OnSight(isInSight);
    for (Node* child : m_children)
        if (!child->m_isOutOfSight) child->TellOfSight(isInSight);
}

bool Node::IsInSight() const {
    for (const Node* node = this; node; node = node->m_parent)
        if (node->m_isOutOfSight) return false;
    return true;
}

void Node::SetLayer(int layer) {
    m_layer = uint8_t(Clamp(layer, 0, 31));
    TellOfMove();
}

void Node::SetLayerInTree(int layer) {
    ForEachInTree(true, [&](Node& node) { node.SetLayer(layer); });
}

Ref<Node> Node::Parent() const {
    return m_parent && !m_parent->m_isRoot ? m_parent : nullptr;
}

void Node::SetChildSlot(Node* parent, int index) {
    m_parent = parent;
    parent->m_children.insert(parent->m_children.begin() + index, this);
    ++parent->m_childCount;
}

void Node::LeaveParent() {
    if (!m_parent) return;
    auto& siblings = m_parent->m_children;
    auto place = std::find(siblings.begin(), siblings.end(), this);
    if (place - siblings.begin() < m_parent->m_childCount) --m_parent->m_childCount;
    siblings.erase(place);
}

void Node::SetParent(Ref<Node> parent, bool keepWorldTransform) {
    Node* next = parent ? parent.Get() : World::Get().SceneRoot();
    if (next == m_parent) return;
    if (!IsAlive()) ThrowNone(typeid(Node).name());
    if (parent && parent->IsBelow(this)) throw InvalidOperation(Path() + " can't be moved below itself");
    if (m_isLeaving) return;
    bool wasInSight = IsInSight();
    m_isOutOfSight = false;
    Vector3 position = Position(), scale = WorldScale();
    Quaternion rotation = Rotation();
    LeaveParent();
    SetChildSlot(next, next->m_childCount);
    if (IsInSight() != wasInSight) TellOfSight(!wasInSight);
    MarkMoved();
    if (keepWorldTransform) {
        SetRotation(rotation);
        Vector3 outer = next->WorldScale();
        auto share = [](float wanted, float outer) { return outer == 0 ? wanted : wanted / outer; };
        SetLocalScale({share(scale.x, outer.x), share(scale.y, outer.y), share(scale.z, outer.z)});
        SetPosition(position);
    }
    World::Get().ChangeActive(*this);
}

bool Node::IsBelow(Ref<Node> ancestor) const {
    for (const Node* node = this; node; node = node->m_parent)
        if (node == ancestor.Get()) return true;
    return false;
}

Ref<Node> Node::Child(int index) const {
    if (index < 0 || index >= m_childCount) ThrowIndex(index, m_childCount);
    return m_children[index];
}

List<Ref<Node>> Node::Children() const {
    return List<Ref<Node>>(std::vector<Ref<Node>>(m_children.begin(), m_children.begin() + m_childCount));
}

int Node::ChildIndex() const {
    if (!m_parent) return 0;
    auto& siblings = m_parent->m_children;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetChildIndex(int index) {
    if (!m_parent || m_isLeaving) return;
    auto& siblings = m_parent->m_children;
    int from = ChildIndex();
    siblings.erase(siblings.begin() + from);
    siblings.insert(siblings.begin() + Clamp(index, 0, m_parent->m_childCount - 1), this);
}

Ref<Node> Node::Find(std::string_view path) const {
    const Node* node = this;
    while (!path.empty()) {
        size_t slash = std::min(path.find('/'), path.size());
        std::string_view part = path.substr(0, slash);
        path.remove_prefix(std::min(slash + 1, path.size()));
        if (part == "." || part.empty()) continue;
        const Node* next = nullptr;
        if (part == "..")
            next = node->Parent().Get();
        else
            for (int i = 0; i < node->m_childCount && !next; ++i)
                if (node->m_children[i]->m_name == part) next = node->m_children[i];
        if (!next) return nullptr;
        node = next;
    }
    return const_cast<Node*>(node);
}

void Node::KeepAcrossScenes() {
    SetParent(World::Get().KeptRoot());
}

// Transform

void Node::SetLocalPosition(Vector3 position) {
    m_position = position;
    MarkMoved();
}
void Node::SetLocalRotation(Quaternion rotation) {
    m_rotation = rotation;
    MarkMoved();
}
void Node::SetLocalScale(Vector3 scale) {
    m_scale = scale;
    MarkMoved();
}

void Node::MarkMoved() {
    if (m_worldIsOld) return;  // then everything below is marked already
    m_worldIsOld = true;
    ++m_transformVersion;
    if (m_tellsMove) TellOfMove();
    for (Node* child : m_children) child->MarkMoved();
}

void Node::TellNextMove() {
    WorldMatrix();  // as below
    m_tellsMove = true;
}
void Node::TellOfMove() {
    m_tellsMove = false;
    for (Component* component : m_components) component->OnMoved();
}

uint32_t Node::TransformVersion() const {
    WorldMatrix();  // so that the next change is marked again
    return m_transformVersion;
}

const Matrix& Node::WorldMatrix() const {
    if (m_worldIsOld) {
        Matrix own = Matrix::From(m_position, m_rotation, m_scale);
        m_world = m_parent && !m_parent->m_isRoot ? m_parent->WorldMatrix() * own : own;
        m_worldIsOld = false;
    }
    return m_world;
}

Quaternion Node::Rotation() const {
    return m_parent && !m_parent->m_isRoot ? m_parent->Rotation() * m_rotation : m_rotation;
}

Vector3 Node::WorldScale() const {
    return m_parent && !m_parent->m_isRoot ? Scaled(m_parent->WorldScale(), m_scale) : m_scale;
}

void Node::SetPosition(Vector3 position) {
    SetLocalPosition(m_parent && !m_parent->m_isRoot ? m_parent->ToLocal(position) : position);
}

void Node::SetRotation(Quaternion rotation) {
    SetLocalRotation(m_parent && !m_parent->m_isRoot ? m_parent->Rotation().Inverse() * rotation : rotation);
}

Component* Node::AddComponent(const ComponentType& type) {
    Component* component = World::Get().Attach(*this, type);
    World::Get().Wake(*component);
    return component;
}
