#pragma once
#include <cstddef>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Fields.h"

class Component;

/// What the engine knows about a component class: how to make one, which hooks it has, its template fields.
class ComponentType {
public:
    std::string name;      // in templates and logs
    Component* (*make)();  // null for a class that is only a base of others
    const FieldList& (*fields)();
    int order = 0;  // place in the frame: lower ones update first
    bool hasStart = false, hasUpdate = false, hasLateUpdate = false;

    /// The type registered under a name, or null.
    static const ComponentType* Find(std::string_view name);
    static std::vector<const ComponentType*> All();

    /// The offset of the part of type `T` in a component of this type; -1 when it has none.
    template <class T>
    ptrdiff_t OffsetOf(const Component* sample) const {
        static const int query = NewQuery();
        if (size_t(query) < m_offsets.size() && m_offsets[query] != k_unknown) return m_offsets[query];
        const void* part = dynamic_cast<const T*>(sample);
        return Remember(query,
                        part ? static_cast<const char*>(part) - reinterpret_cast<const char*>(sample) : -1);
    }

private:
    static constexpr ptrdiff_t k_unknown = -2;
    static int NewQuery();
    ptrdiff_t Remember(int query, ptrdiff_t offset) const;

    mutable std::vector<ptrdiff_t> m_offsets;
};

/// Adds a type to those that templates can name.
void RegisterComponentType(ComponentType* type);

template <class T>
ComponentType& ComponentTypeOf() {
    static ComponentType& type = []() -> ComponentType& {
        auto* made = new ComponentType;
        made->name = Demangled(typeid(T).name());
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
            made->make = []() -> Component* { return new T; };
        else
            made->make = nullptr;
        made->fields = &FieldsOf<T>;
        // A hook that a class doesn't override is still a member of Component.
        made->hasStart = !std::is_same_v<decltype(&T::Start), void (Component::*)()>;
        made->hasUpdate = !std::is_same_v<decltype(&T::Update), void (Component::*)()>;
        made->hasLateUpdate = !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>;
        if constexpr (requires { T::k_updateOrder; }) made->order = T::k_updateOrder;
        return *made;
    }();
    return type;
}

/// Makes a component known to templates and scenes by its class name. Called by the `Register.cpp` of its
/// folder.
template <class T>
void RegisterComponent() {
    RegisterComponentType(&ComponentTypeOf<T>());
}
