#pragma once
#include <vector>

#include "engine/core/Component.h"

/// How to copy one tree of nodes: computed once, so that thousands of copies can be made in a frame.
class ClonePlan {
public:
    explicit ClonePlan(const Node& source);
    /// Makes an inactive copy below the parent.
    Ref<Node> Run(Ref<Node> parent) const;

private:
    struct PartPlan {
        const Component* source;
        int node;
        std::vector<const FieldInfo*> fields;
    };
    /// One step from a value to one inside it: an offset, or an item of a list or an optional.
    struct Step {
        const TypeInfo* list;
        uint32_t at;
    };
    /// A reference from one part of the tree to another.
    struct Link {
        int holder;
        std::vector<Step> steps;
        const TypeInfo* type;
        int target;  // the index of a component or, for a reference to a node, of a node
    };

    void AddTree(const Node& node, int parent);
    void FindLinks(int holder, const TypeInfo& type, const void* value, std::vector<Step>& steps);
    static void* Follow(void* value, const std::vector<Step>& steps);

    std::vector<const Node*> m_nodes;
    std::vector<int> m_parents;
    std::vector<PartPlan> m_parts;
    std::vector<Link> m_links;
};
