#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

/// The calls that a button, toggle or animation of a template makes: methods of components, named in
/// the template, in order.
class Bindings {
public:
    /// Throws when the target has no handler of that name. A constant replaces the value that the sender
    /// reports.
    void Add(Ref<Component> target, std::string_view handler, std::optional<bool> constant = {});
    /// Calls each; a failure is reported and the others are still called.
    void Invoke(bool on = false, Ref<Component> sender = {}) const;
    bool IsEmpty() const { return m_bindings.empty(); }
    void Clear() { m_bindings.clear(); }
    int Count() const { return int(m_bindings.size()); }
    Ref<Component> Target(int index) const { return m_bindings.at(size_t(index)).target; }
    void SetTarget(int index, Ref<Component> target) { m_bindings.at(size_t(index)).target = target; }

private:
    struct Binding {
        Ref<Component> target;
        const HandlerInfo* handler;
        std::optional<bool> constant;
    };
    std::vector<Binding> m_bindings;
};
