#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

/// A tree of nodes from the package, read once and then cloned. It can be named and held before it is read.
class Template {
public:
    const std::string& Name() const { return m_name; }
    /// The tree that instances are copies of, for questions such as which sprite or bounds a template has. It
    /// is never active and must not be changed. None, with one line in the log, when the template is missing
    /// or malformed.
    Ref<Node> Prototype() const;

    /// An instance named "NAME(Clone)" with the template's own local transform and layer. None without a
    /// prototype.
    Ref<Node> Create(Ref<Node> parent = {}) const;
    /// The same, switched off: its creator sets it up and then activates it.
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

/// The template of that name; none when the package hasn't it.
Ptr<Template> FindTemplate(std::string_view name);
/// Forgets what was read of all templates; they are read again at their next use.
void ClearTemplates();
/// The same for those that nobody has used since that many earlier calls.
void ClearIdleTemplates(int calls);

/// An instance at the parent's place: local position 0, no rotation, scale 1, and the parent's layer
/// throughout.
Ref<Node> AddChild(Ref<Node> parent, Ptr<Template> child);
/// A copy of any node with all below it, named "NAME(Clone)", under the same parent or another one. Copies
/// what the components' field lists name; references inside the tree point into the copy.
Ref<Node> Clone(Ref<Node> source, Ref<Node> parent = {});
Ref<Node> CloneInactive(Ref<Node> source, Ref<Node> parent = {});

VALUE_JSON(Ptr<Template>);
