#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

/// A tree of nodes from the package, read once and then cloned. It can be referred to before it is read.
class Template {
public:
    const std::string& Name() const { return m_name; }
    /// The tree that instances are copied from, for example to look up a template's sprite or
    /// bounds. It is never active and must not be changed. None, with one line in the log, if the
    /// template is missing or malformed.
    Ref<Node> Prototype() const;

    /// An instance named "NAME(Clone)" with the template's own local transform and layer. None without a
    /// prototype.
    Ref<Node> Create(Ref<Node> parent = {}) const;
    /// The same, switched off: the caller sets it up and then activates it.
    Ref<Node> CreateInactive(Ref<Node> parent = {}) const;

    ~Template();

private:
    friend struct TemplateCache;
    explicit Template(std::string_view name);

    std::string m_name;
    mutable Ref<Node> m_prototype;
    mutable std::unique_ptr<class ClonePlan> m_plan;
    mutable bool m_isRead = false;
    mutable int m_idle = 0;  // calls of `ClearIdleTemplates` since its last use
    mutable bool m_startsActive = true;
};

/// The template with that name; none if it isn't in the package.
Ptr<Template> FindTemplate(std::string_view name);
/// Forgets the contents of all templates; they are read again when next used.
void ClearTemplates();
/// The same for those not used since that many earlier calls.
void ClearIdleTemplates(int calls);

/// An instance at the parent's position: local position 0, no rotation, scale 1, with the
/// parent's layer throughout.
Ref<Node> AddChild(Ref<Node> parent, Ptr<Template> child);
/// A copy of any node and everything below it, named "NAME(Clone)", under the same parent or another one.
/// Copies the fields in the components' field lists; references inside the tree point into the copy.
Ref<Node> Clone(Ref<Node> source, Ref<Node> parent = {});
Ref<Node> CloneInactive(Ref<Node> source, Ref<Node> parent = {});

VALUE_JSON(Ptr<Template>);
