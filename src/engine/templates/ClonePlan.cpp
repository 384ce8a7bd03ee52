#include "engine/templates/ClonePlan.h"

#include "engine/core/Bindings.h"
#include "engine/core/World.h"

namespace {
bool HoldsReferences(const TypeInfo& type) {
    switch (type.kind) {
        case TypeKind::Node:
        case TypeKind::Component:
        case TypeKind::Bindings: return true;
        case TypeKind::List:
        case TypeKind::Optional: return HoldsReferences(type.element());
        case TypeKind::Record:
            for (const FieldInfo& field : type.fields().All())
                if (HoldsReferences(*field.type)) return true;
            return false;
        default: return false;
    }
}
}  // namespace

ClonePlan::ClonePlan(const Node& source) {
    AddTree(source, -1);
    for (size_t i = 0; i < m_parts.size(); ++i) {
        PartPlan& part = m_parts[i];
        for (const FieldInfo& field : part.source->GetType().fields().All()) {
            part.fields.push_back(&field);
            if (!HoldsReferences(*field.type)) continue;
            std::vector<Step> steps{{nullptr, field.offset}};
            FindLinks(int(i), *field.type, field.In(part.source), steps);
        }
    }
}

void ClonePlan::AddTree(const Node& node, int parent) {
    int index = int(m_nodes.size());
    m_nodes.push_back(&node);
    m_parents.push_back(parent);
    for (const Component* component : node.m_components)
        if (!component->IsLeaving()) m_parts.push_back({component, index, {}});
    for (int i = 0; i < node.m_childCount; ++i) AddTree(*node.m_children[i], index);
}

void ClonePlan::FindLinks(int holder, const TypeInfo& type, const void* value, std::vector<Step>& steps) {
    auto partOf = [&](const Component* component) {
        for (size_t i = 0; component && i < m_parts.size(); ++i)
            if (m_parts[i].source == component) return int(i);
        return -1;
    };
    int target = -1;
    switch (type.kind) {
        case TypeKind::Node: {
            const Node* node = static_cast<const Ref<Node>*>(value)->Get();
            for (size_t i = 0; node && i < m_nodes.size(); ++i)
                if (m_nodes[i] == node) target = int(i);
            break;
        }
        case TypeKind::Component: target = partOf(type.getComponent(value)); break;
        case TypeKind::Bindings: {
            auto& bindings = *static_cast<const Bindings*>(value);
            for (int i = 0; i < bindings.Count(); ++i)
                if (int part = partOf(bindings.Target(i).Get()); part >= 0) {
                    steps.push_back({nullptr, uint32_t(i)});
                    m_links.push_back({holder, steps, &type, part});
                    steps.pop_back();
                }
            return;
        }
        case TypeKind::List:
        case TypeKind::Optional:
            if (!HoldsReferences(type.element())) return;
            for (int i = 0; i < type.count(value); ++i) {
                steps.push_back({&type, uint32_t(i)});
                FindLinks(holder, type.element(), type.at(const_cast<void*>(value), i), steps);
                steps.pop_back();
            }
            return;
        case TypeKind::Record:
            for (const FieldInfo& field : type.fields().All()) {
                steps.push_back({nullptr, field.offset});
                FindLinks(holder, *field.type, field.In(value), steps);
                steps.pop_back();
            }
            return;
        default: return;
    }
    if (target >= 0) m_links.push_back({holder, steps, &type, target});
}

void* ClonePlan::Follow(void* value, const std::vector<Step>& steps) {
    for (const Step& step : steps)
        value = step.list ? step.list->at(value, int(step.at)) : static_cast<char*>(value) + step.at;
    return value;
}

Ref<Node> ClonePlan::Run(Ref<Node> parent) const {
    World& world = World::Get();
    std::vector<Node*> nodes(m_nodes.size());
    for (size_t i = 0; i < m_nodes.size(); ++i) {
        const Node& source = *m_nodes[i];
        Node* node = nodes[i] = new Node(source.m_name);
        node->m_layer = source.m_layer;
        node->m_position = source.m_position;
        node->m_rotation = source.m_rotation;
        node->m_scale = source.m_scale;
        node->m_isActiveSelf = source.m_isActiveSelf;
        node->m_components.reserve(source.m_components.size());
        node->m_children.reserve(size_t(source.m_childCount));
        if (i > 0) {
            Node* above = nodes[size_t(m_parents[i])];
            node->SetChildSlot(above, above->m_childCount);
        }
    }
    Node* top = nodes[0];
    top->m_name += "(Clone)";
    top->m_isActiveSelf = false;
    Node* under = parent ? parent.Get() : world.SceneRoot();
    top->SetChildSlot(under, under->m_childCount);

    std::vector<Component*> parts(m_parts.size());
    for (size_t i = 0; i < m_parts.size(); ++i) {
        const PartPlan& plan = m_parts[i];
        Component* part = parts[i] = world.Attach(*nodes[size_t(plan.node)], plan.source->GetType());
        part->SetEnabled(plan.source->IsEnabled());
        for (const FieldInfo* field : plan.fields) field->type->copy(field->In(part), field->In(plan.source));
    }
    for (const Link& link : m_links) {
        void* holder = parts[size_t(link.holder)];
        if (link.type->kind == TypeKind::Bindings) {
            std::vector<Step> steps = link.steps;
            int index = int(steps.back().at);
            steps.pop_back();
            static_cast<Bindings*>(Follow(holder, steps))->SetTarget(index, parts[size_t(link.target)]);
        } else if (link.type->kind == TypeKind::Node) {
            *static_cast<Ref<Node>*>(Follow(holder, link.steps)) = nodes[size_t(link.target)];
        } else {
            link.type->setComponent(Follow(holder, link.steps), parts[size_t(link.target)]);
        }
    }
    return top;
}
