#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Json.h"

/// Makes nodes from their JSON form:
///
///     {"name": "Flower", "position": [1, 2], "scale": 0.5, "layer": 3, "active": false, "extends": "Plant",
///      "SpriteRenderer": {"sprite": "flowers/flower_1", "enabled": false},
///      "children": [{"name": "Glow", ...}], "at": {"Stem/Leaf": {"rotation": 30}}}
///
/// Keys with a capital letter are components; a second one of the same type is written "SpriteRenderer#2",
/// and null removes one. `extends` starts from another template, and overrides its components, fields, parts
/// of fields and children of the same name. A template with `"part": true` is only there to be extended: its
/// references may lead to what it will be part of. A reference to a node or component is a path from the
/// component's node; a binding is "PATH:Handler" or {"call": "PATH:Handler", "with": true}.
class TreeBuilder {
public:
    /// Finds a template named in `extends`; `None` if it is unknown.
    using Lookup = Json (*)(std::string_view templateName);

    /// The source is for messages: a file or a template.
    TreeBuilder(std::string source, Lookup lookup) : m_source(std::move(source)), m_lookup(lookup) {}

    /// The tree with `extends` and `at` resolved, so that it refers to no other template.
    Json Flatten(const Json& node);
    /// An inactive node below the parent, with all its references set.
    Ref<Node> Build(const Json& flatNode, Ref<Node> parent) {
        return Build(std::vector<Json>{flatNode}, parent)[0];
    }
    /// Several trees, which may refer to each other: "/Top/Kid".
    std::vector<Ref<Node>> Build(const std::vector<Json>& flatNodes, Ref<Node> parent);
    /// One line per problem.
    const std::vector<std::string>& Problems() const { return m_problems; }
    /// References below a built node that a component requires but that aren't set.
    static std::vector<std::string> MissingReferences(const Node& top);

private:
    friend class FieldReader;
    struct Pending {
        Ref<Component> holder;
        const TypeInfo* type;
        void* value;
        Json json;
        std::string where;
    };

    Ref<Node> BuildNode(const Json& json, Ref<Node> parent);
    void BuildComponent(Node& node, std::string_view key, const Json& json);
    void Resolve(const Pending& pending);
    void Problem(std::string_view where, std::string_view what);
    static void Override(Json& base, const Json& changes);

    std::string m_source;
    Lookup m_lookup;
    std::vector<std::string> m_extending;
    std::vector<Pending> m_pending;
    std::vector<std::string> m_problems;
};
