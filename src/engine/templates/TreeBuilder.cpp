#include "engine/templates/TreeBuilder.h"

#include <algorithm>

#include "engine/core/Bindings.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"

namespace {
bool IsComponent(std::string_view key) {
    return !key.empty() && key[0] >= 'A' && key[0] <= 'Z';
}

/// Only looks among the node's first children; two in the same list may have the same name.
Json* FindChild(Json& node, std::string_view name, size_t among = SIZE_MAX) {
    for (auto& [key, value] : node.Members())
        if (key == "children")
            for (size_t i = 0; i < std::min(among, value.Items().size()); ++i)
                if (value.Items()[i]["name"].AsText() == name) return &value.Items()[i];
    return nullptr;
}

Json& MemberOf(Json& object, std::string_view name) {
    for (auto& [key, value] : object.Members())
        if (key == name) return value;
    return object.Members().emplace_back(std::string(name), Json()).second;
}

/// Overrides a component's fields, and parts of a field such as a label's style.
void OverrideMembers(Json& base, const Json& changes) {
    for (const auto& [name, value] : changes.Members()) {
        Json& own = MemberOf(base, name);
        if (own.IsObject() && value.IsObject())
            OverrideMembers(own, value);
        else
            own = value;
    }
}

/// Splits "PATH:Handler".
std::pair<std::string_view, std::string_view> SplitBinding(std::string_view text) {
    size_t colon = text.rfind(':');
    if (colon == text.npos) return {text, {}};
    return {text.substr(0, colon), text.substr(colon + 1)};
}
}  // namespace

/// Reads a component's fields, but leaves its references until the whole tree exists.
class FieldReader : public JsonReader {
public:
    FieldReader(TreeBuilder& builder, Ref<Component> holder, std::string where)
        : m_builder(builder), m_holder(holder), m_where(std::move(where)) {
        reportUnknown = true;
    }

protected:
    void ReadReference(const Json& json, const TypeInfo& type, void* value) override {
        std::string field;
        for (const Step& step : m_steps)
            field += step.name.empty() ? "[" + std::to_string(step.index) + "]" : "." + step.name;
        m_builder.m_pending.push_back({m_holder, &type, value, json, m_where + field});
    }

private:
    TreeBuilder& m_builder;
    Ref<Component> m_holder;
    std::string m_where;
};

void TreeBuilder::Problem(std::string_view where, std::string_view what) {
    m_problems.push_back(m_source + (where.empty() ? "" : ", " + std::string(where)) + ": " +
                         std::string(what));
}

void TreeBuilder::Override(Json& base, const Json& changes) {
    for (const auto& [key, value] : changes.Members()) {
        if (key == "extends" || key == "at" || key == "part") continue;
        if (key == "children") {
            if (!base["children"].IsArray()) base.Set("children", Json::MakeArray());
            std::vector<Json>& children = MemberOf(base, "children").Items();
            size_t inherited = children.size();
            for (const Json& child : value.Items()) {
                Json* same = child.Has("name") ? FindChild(base, child["name"].AsText(), inherited) : nullptr;
                if (same && child["remove"].AsBool()) {
                    children.erase(children.begin() + (same - children.data()));
                    --inherited;
                } else if (same) {
                    Override(*same, child);
                } else {
                    children.push_back(child);
                }
            }
        } else if (IsComponent(key) && value.IsObject() && base[key].IsObject()) {
            OverrideMembers(MemberOf(base, key), value);
        } else {
            base.Set(key, value);
        }
    }
}

Json TreeBuilder::Flatten(const Json& node) {
    Json own = node;
    if (node.Has("children"))
        for (Json& child : MemberOf(own, "children").Items()) child = Flatten(child);

    Json flat = Json::MakeObject();
    if (std::string name = node["extends"].AsText(); !name.empty()) {
        if (std::find(m_extending.begin(), m_extending.end(), name) != m_extending.end()) {
            Problem({}, "extends itself through " + name);
        } else if (Json base = m_lookup(name); base.IsObject()) {
            m_extending.push_back(name);
            flat = Flatten(base);
            m_extending.pop_back();
            if (!flat.Has("name")) flat.Set("name", name);
        } else {
            Problem({}, "there is no template " + name);
        }
    }
    Override(flat, own);
    for (const auto& [path, changes] : node["at"].Members()) {
        Json* target = &flat;
        for (std::string_view rest = path; target && !rest.empty();) {
            size_t slash = std::min(rest.find('/'), rest.size());
            target = FindChild(*target, rest.substr(0, slash));
            rest.remove_prefix(std::min(slash + 1, rest.size()));
        }
        if (target)
            Override(*target, Flatten(changes));
        else
            Problem({}, "there is no node at " + path);
    }
    return flat;
}

std::vector<Ref<Node>> TreeBuilder::Build(const std::vector<Json>& flatNodes, Ref<Node> parent) {
    m_pending.clear();
    std::vector<Ref<Node>> nodes;
    for (const Json& node : flatNodes) nodes.push_back(BuildNode(node, parent));
    for (const Pending& pending : m_pending) Resolve(pending);
    m_pending.clear();
    return nodes;
}

Ref<Node> TreeBuilder::BuildNode(const Json& json, Ref<Node> parent) {
    Ref<Node> node = Node::CreateInactive(json["name"].IsText() ? json["name"].AsText() : "Node", parent);
    std::string path = node->Path();
    // Uses the field codec, for its error messages.
    auto read = [&](const char* key, auto& value) {
        if (!json.Has(key)) return false;
        JsonReader reader;
        reader.Read(json[key], TypeOf<std::remove_reference_t<decltype(value)>>(), &value);
        for (const std::string& problem : reader.problems) Problem(path + "." + key, problem);
        return true;
    };
    Vector3 position, scale(1, 1, 1), angles;
    int layer = 0;
    if (read("position", position)) node->SetLocalPosition(position);
    if (json["rotation"].IsNumber())
        node->SetLocalAngles({0, 0, float(json["rotation"].AsFloat())});
    else if (read("rotation", angles))
        node->SetLocalAngles(angles);
    if (json["scale"].IsNumber())
        node->SetLocalScale(scale * float(json["scale"].AsFloat()));
    else if (read("scale", scale))
        node->SetLocalScale(scale.z == 0 ? Vector3(scale, 1) : scale);
    if (read("layer", layer)) node->SetLayer(layer);

    for (const auto& [key, value] : json.Members()) {
        static constexpr std::string_view k_known[] = {"name",  "position", "rotation", "scale",
                                                       "layer", "active",   "keep",     "children"};
        if (IsComponent(key))
            BuildComponent(*node, key, value);
        else if (std::find(std::begin(k_known), std::end(k_known), key) == std::end(k_known))
            Problem(path, "no such property: " + key);
    }
    for (const Json& child : json["children"].Items()) {
        Ref<Node> made = BuildNode(child, node);
        made->SetActive(child["active"].AsBool(true));
    }
    return node;
}

void TreeBuilder::BuildComponent(Node& node, std::string_view key, const Json& json) {
    if (json.IsNone()) return;
    std::string where = node.Path() + "." + std::string(key);
    const ComponentType* type = ComponentType::Find(key.substr(0, key.find('#')));
    if (!type || !type->make) return Problem(where, "no such component");
    if (!json.IsObject()) return Problem(where, "expected an object of fields");
    Component* component = World::Get().Attach(node, *type);
    Json fields = json;
    std::erase_if(fields.Members(), [](auto& member) { return member.first == "enabled"; });
    component->SetEnabled(json["enabled"].AsBool(true));
    FieldReader reader(*this, component, where);
    reader.ReadFields(fields, type->fields(), component);
    for (const std::string& problem : reader.problems) Problem(where, problem);
}

void TreeBuilder::Resolve(const Pending& pending) {
    auto find = [&](std::string_view path) -> Ref<Node> {
        Ref<Node> from = pending.holder->GetNode();
        if (path.starts_with('/')) {  // starts at the top of the tree being built
            while (from->Parent()) from = from->Parent();
            path.remove_prefix(1);
            size_t slash = std::min(path.find('/'), path.size());
            if (from->Name() != path.substr(0, slash)) {
                for (Ref<Node> top : TopNodes())
                    if (top->Name() == path.substr(0, slash)) from = top;
            }
            path.remove_prefix(std::min(slash + 1, path.size()));
        }
        return from->Find(path);
    };
    auto bind = [&](Bindings& bindings, const Json& json) {
        const std::string& text = json.IsObject() ? json["call"].AsText() : json.AsText();
        auto [path, handler] = SplitBinding(text);
        Ref<Node> node = find(path);
        if (!node) return Problem(pending.where, "there is no node at " + std::string(path));
        for (Component* component : node->Components())
            if (component->GetType().fields().FindHandler(handler))
                return bindings.Add(component, handler,
                                    json.Has("with") ? std::optional(json["with"].AsBool()) : std::nullopt);
        Problem(pending.where, "nothing at " + std::string(path) + " has a handler " + std::string(handler));
    };

    if (pending.type->kind == TypeKind::Bindings) {
        auto& bindings = *static_cast<Bindings*>(pending.value);
        bindings.Clear();
        if (pending.json.IsArray())
            for (const Json& item : pending.json.Items()) bind(bindings, item);
        else
            bind(bindings, pending.json);
        return;
    }
    if (!pending.json.IsText()) return Problem(pending.where, "expected the path of a node");
    const std::string& path = pending.json.AsText();
    Ref<Node> node = find(path);
    if (!node) return Problem(pending.where, "there is no node at " + path);
    if (pending.type->kind == TypeKind::Node) {
        *static_cast<Ref<Node>*>(pending.value) = node;
        return;
    }
    for (Component* component : node->Components())
        if (pending.type->setComponent(pending.value, component)) return;
    Problem(pending.where, "the node at " + path + " has no such component");
}

std::vector<std::string> TreeBuilder::MissingReferences(const Node& top) {
    std::vector<std::string> missing;
    top.ForEachInTree(true, [&](Node& node) {
        for (const Component* component : node.Components())
            for (const FieldInfo& field : component->GetType().fields().All()) {
                if (!field.required) continue;
                const void* value = field.In(component);
                bool isSet = field.type->kind == TypeKind::Node ? bool(*static_cast<const Ref<Node>*>(value))
                             : field.type->kind == TypeKind::Component
                                 ? field.type->getComponent(value) != nullptr
                                 : !ToJson(*field.type, value).IsNone();
                if (!isSet)
                    missing.push_back(node.Path() + "." + component->GetType().name + "." + field.name +
                                      ": the reference is not set");
            }
    });
    return missing;
}
