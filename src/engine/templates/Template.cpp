#include "engine/templates/Template.h"

#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"
#include "engine/files/Resources.h"
#include "engine/templates/ClonePlan.h"
#include "engine/templates/TreeBuilder.h"

/// Templates live as long as the statics, so that `Ptr<Template>` stays valid.
struct TemplateCache {
    Map<std::string, std::unique_ptr<Template>> byName;

    static TemplateCache& Get() { return Static<TemplateCache>(); }
    Template* Find(std::string_view name) {
        if (auto* known = byName.Find(name)) return known->get();
        if (!Resources::Exists(name, Resources::k_template)) return nullptr;
        return byName.Add(std::string(name), std::unique_ptr<Template>(new Template(name))).get();
    }
    static void Forget(Template& each) {
        DestroyNow(each.m_prototype);
        each.m_plan.reset();
        each.m_isRead = false;
    }
    void ForgetAll() {
        for (auto& entry : byName) Forget(*entry.value);
    }
    void ForgetIdle(int calls) {
        for (auto& entry : byName)
            if (entry.value->m_isRead && ++entry.value->m_idle > calls) Forget(*entry.value);
    }
};

Template::Template(std::string_view name) : m_name(name) {}
Template::~Template() = default;

Ref<Node> Template::Prototype() const {
    m_idle = 0;
    if (m_isRead) return m_prototype;
    m_isRead = true;
    Json json = Resources::LoadJson(m_name, Resources::k_template);
    if (!json.IsObject()) {
        LogError("the template " + m_name + " can't be read");
        return nullptr;
    }
    TreeBuilder builder("template " + m_name, [](std::string_view name) {
        return Resources::LoadJson(name, Resources::k_template);
    });
    json = builder.Flatten(json);
    json.Set("name", m_name);
    m_prototype = builder.Build(json, World::Get().TemplateRoot());
    for (const std::string& problem : builder.Problems()) LogError(problem);
    m_startsActive = json["active"].AsBool(true);
    return m_prototype;
}

Ref<Node> Template::CreateInactive(Ref<Node> parent) const {
    Ref<Node> prototype = Prototype();
    if (!prototype) return nullptr;
    if (!m_plan) m_plan = std::make_unique<ClonePlan>(*prototype);
    return m_plan->Run(parent);
}

Ref<Node> Template::Create(Ref<Node> parent) const {
    Ref<Node> node = CreateInactive(parent);
    if (node && m_startsActive) node->SetActive(true);
    return node;
}

Ptr<Template> FindTemplate(std::string_view name) {
    return TemplateCache::Get().Find(name);
}
void ClearTemplates() {
    TemplateCache::Get().ForgetAll();
}
void ClearIdleTemplates(int calls) {
    TemplateCache::Get().ForgetIdle(calls);
}

Ref<Node> AddChild(Ref<Node> parent, Ptr<Template> child) {
    Ref<Node> node = child->CreateInactive(parent);
    if (!node) return nullptr;
    node->SetLocalPosition({});
    node->SetLocalRotation({});
    node->SetLocalScale({1, 1, 1});
    if (parent) node->SetLayerInTree(parent->Layer());
    node->SetActive(true);
    return node;
}

Ref<Node> CloneInactive(Ref<Node> source, Ref<Node> parent) {
    return ClonePlan(*source).Run(parent ? parent : source->Parent());
}
Ref<Node> Clone(Ref<Node> source, Ref<Node> parent) {
    Ref<Node> node = CloneInactive(source, parent);
    if (source->IsActiveSelf()) node->SetActive(true);
    return node;
}

std::string ValueJson<Ptr<Template>>::Read(const Json& json, Ptr<Template>& value) {
    value = json.IsNone() ? nullptr : FindTemplate(json.AsText());
    return value || json.IsNone() || json == Json("") ? "" : "there is no template " + json.Text();
}
Json ValueJson<Ptr<Template>>::Write(const Ptr<Template>& value) {
    return value ? Json(value->Name()) : Json();
}
