#pragma once
#include <array>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Json.h"
#include "engine/core/List.h"
#include "engine/core/Ref.h"

class Bindings;
class Component;
class Node;
struct Vector2;
struct Vector3;
struct Color;
struct Range;
struct Rect;
template <class K, class V>
class Map;

// The one description of a record: a component's template fields, a table row, a saved record, a JSON answer.
// A type lists its fields in a public `static void Describe(Fields<X>& fields)`; every codec, check and dump
// reads that list. Without one, a type uses the list of its nearest base class; with one, it includes that
// list through `Inherit`. See `FieldsOf<X>()` and `TypeOf<V>()`.

enum class TypeKind : uint8_t {
    Bool,
    Int,  // signed, 1 to 8 bytes
    UInt,
    Float,      // 4 or 8 bytes
    Text,       // std::string
    Enum,       // 4 bytes
    Record,     // a type with a field list
    List,       // List<T> or std::vector<T>
    Map,        // Map<K, V>
    Optional,   // std::optional<T>
    Node,       // Ref<Node>
    Component,  // Ref<T> of a component or an interface
    Bindings,   // handlers that a template names
    Custom,     // has a `ValueText` or a `ValueJson`
};

class FieldList;

/// What a codec must know about a value's type. Unused entries are null.
struct TypeInfo {
    TypeKind kind;
    uint32_t size;
    const char* name;  // as the compiler spells it
    void (*copy)(void* to, const void* from) = nullptr;
    const EnumInfo* enumInfo = nullptr;
    const FieldList& (*fields)() = nullptr;
    const TypeInfo& (*element)() = nullptr;  // type of a list's items, a map's values or an optional's value
    const TypeInfo& (*key)() = nullptr;
    int (*count)(const void* collection) = nullptr;  // for an optional, 0 or 1
    void (*resize)(void* list, int count) = nullptr;
    void* (*at)(void* list, int index) = nullptr;  // or an optional's value, at 0
    /// A map's value for a key, added when missing; an optional's value, made when it has none (key unused).
    void* (*emplace)(void* collection, const void* key) = nullptr;
    /// Calls back for each entry of a map, or for an optional's value (key null).
    void (*visit)(const void* collection, void* context,
                  void (*entry)(void* context, const void* key, const void* value)) = nullptr;
    void (*clear)(void* collection) = nullptr;
    /// Points a reference to a component; false when the component is of another type.
    bool (*setComponent)(void* reference, Component* component) = nullptr;
    Component* (*getComponent)(const void* reference) = nullptr;
    /// A custom type's JSON form. `fromJson` returns what is wrong, or an empty text.
    std::string (*fromJson)(const Json& json, void* value) = nullptr;
    Json (*toJson)(const void* value) = nullptr;
};

/// Specialise it for a type with its own JSON form: `static std::string Read(const Json&, T&)`, which returns
/// what is wrong or an empty text, and `static Json Write(const T&)`.
template <class T>
struct ValueJson;

template <class T>
const TypeInfo& TypeOf();
template <class T>
const FieldList& FieldsOf();

struct FieldInfo {
    std::string name;
    uint32_t offset;
    const TypeInfo* type;
    bool required = false;  // a check names the component when the reference is not set

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

/// A method that buttons, toggles and animations of templates call by name.
struct HandlerInfo {
    std::string name;
    void (*call)(const HandlerInfo& self, Component* target, bool on, Component* sender);
    alignas(8) char method[16];
};

class FieldList {
public:
    const std::vector<FieldInfo>& All() const { return m_fields; }
    const std::vector<HandlerInfo>& Handlers() const { return m_handlers; }
    const FieldInfo* Find(std::string_view name) const;
    const HandlerInfo* FindHandler(std::string_view name) const;

protected:
    std::vector<FieldInfo> m_fields;
    std::vector<HandlerInfo> m_handlers;
};

/// The member that a pointer points to, by its name in the source: `MemberName<&Cell::Level>()` is "Level".
template <auto Member>
consteval std::string_view MemberName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [Member = &Cell::Level]"
    name.remove_suffix(1);
    return name.substr(name.rfind(':') + 1);
}

/// A member is known by its own name, or by the one given before it.
template <class T>
class Fields : public FieldList {
public:
    template <auto Member>
    Fields& Add() {
        return Add(std::string(MemberName<Member>()), Member);
    }
    template <class M, class C>
        requires std::is_base_of_v<C, T>
    Fields& Add(std::string name, M C::*member) {
        M T::*own = member;
        ptrdiff_t offset;  // that's what a pointer to a data member holds
        static_assert(sizeof own == sizeof offset);
        std::memcpy(&offset, &own, sizeof offset);
        m_fields.push_back({std::move(name), uint32_t(offset), &TypeOf<M>()});
        return *this;
    }
    /// A field for each item of an array; "Item #" stands for "Item 1", "Item 2" and so on.
    template <class M, size_t count, class C>
        requires std::is_base_of_v<C, T>
    Fields& AddEach(std::string_view name, std::array<M, count> C::*items) {
        size_t sign = name.find('#');
        std::array<M, count> T::*own = items;
        ptrdiff_t offset;
        std::memcpy(&offset, &own, sizeof offset);
        for (size_t i = 0; i < count; ++i)
            m_fields.push_back({std::string(name).replace(sign, 1, std::to_string(i + 1)),
                                uint32_t(offset + i * sizeof(M)), &TypeOf<M>()});
        return *this;
    }
    /// A reference that templates must set.
    template <auto Member>
    Fields& Require() {
        return Require(std::string(MemberName<Member>()), Member);
    }
    template <class M, class C>
    Fields& Require(std::string name, M C::*member) {
        Add(std::move(name), member);
        m_fields.back().required = true;
        return *this;
    }
    /// A method that takes nothing, a bool, or the component that reports.
    template <auto Method>
    Fields& Handler() {
        return Handler(std::string(MemberName<Method>()), Method);
    }
    template <class C, class... Args>
        requires std::is_base_of_v<C, T>
    Fields& Handler(std::string name, void (C::*method)(Args...)) {
        HandlerInfo handler{std::move(name), nullptr, {}};
        void (T::*own)(Args...) = method;
        std::memcpy(handler.method, &own, sizeof own);
        handler.call = [](const HandlerInfo& self, Component* target, bool on, Component* sender) {
            void (T::*own)(Args...);
            std::memcpy(&own, self.method, sizeof own);
            T* object = dynamic_cast<T*>(target);
            if constexpr (sizeof...(Args) == 0)
                (object->*own)();
            else if constexpr ((std::is_same_v<Args, bool> && ...))
                (object->*own)(on);
            else
                (object->*own)(dynamic_cast<typename SenderOf<Args...>::Type*>(sender));
        };
        m_handlers.push_back(std::move(handler));
        return *this;
    }
    /// The fields and handlers of a base class.
    template <class Base>
    Fields& Inherit() {
        const FieldList& base = FieldsOf<Base>();
        T* whole = reinterpret_cast<T*>(uintptr_t(64));  // cast upwards: a downcast would look at the object
        uint32_t shift = uint32_t(uintptr_t(static_cast<Base*>(whole)) - uintptr_t(whole));
        for (FieldInfo field : base.All()) {
            field.offset += shift;
            m_fields.push_back(field);
        }
        for (const HandlerInfo& handler : base.Handlers()) m_handlers.push_back(handler);
        return *this;
    }

private:
    template <class Reference>
    struct SenderOf;
    template <class Sender>
    struct SenderOf<Ref<Sender>> {
        using Type = Sender;
    };
};

namespace fields {
template <class C>
std::type_identity<C> DescriberIn(void (*)(Fields<C>&));
/// The class whose field list a type uses: its own, or that of its nearest base class.
template <class T>
using DescriberOf = typename decltype(DescriberIn(&T::Describe))::type;
template <class T>
concept Described = requires { typename DescriberOf<T>; };
}  // namespace fields

template <class T>
const FieldList& FieldsOf() {
    static_assert(fields::Described<T>, "the type has no field list, or a private one");
    static const FieldList& list = []() -> const FieldList& {
        auto* fields = new Fields<T>;
        using Describer = fields::DescriberOf<T>;
        static_assert(&T::Describe == &Describer::Describe, "the type's list is made for another type");
        if constexpr (std::is_same_v<Describer, T>)
            T::Describe(*fields);
        else
            fields->template Inherit<Describer>();
        return *fields;
    }();
    return list;
}

namespace fields {
template <class T>
struct ElementOf {};
template <class T>
struct ElementOf<List<T>> {
    using List = T;
};
template <class T>
struct ElementOf<std::vector<T>> {
    using List = T;
};
template <class T>
struct ElementOf<std::optional<T>> {
    using Optional = T;
};
template <class K, class V>
struct ElementOf<Map<K, V>> {
    using Key = K;
    using Value = V;
};
template <class T>
struct ElementOf<Ref<T>> {
    using Target = T;
};

template <class T>
concept HasValueJson = requires(T& value) { sizeof(ValueJson<T>); };

template <class T>
TypeInfo Make() {
    TypeInfo type{};
    type.size = sizeof(T);
    type.name = typeid(T).name();
    type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    if constexpr (HasValueJson<T>) {
        type.kind = TypeKind::Custom;
        type.fromJson = [](const Json& json, void* value) {
            return ValueJson<T>::Read(json, *static_cast<T*>(value));
        };
        type.toJson = [](const void* value) { return ValueJson<T>::Write(*static_cast<const T*>(value)); };
    } else if constexpr (std::is_same_v<T, bool>) {
        type.kind = TypeKind::Bool;
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(sizeof(T) == 4, "a described enum has 4 bytes");
        type.kind = TypeKind::Enum;
        static_assert(NamedEnum<T>, "the enum's names are missing: include the header that defines it");
        type.enumInfo = &EnumInfoOf(T());
    } else if constexpr (std::is_integral_v<T>) {
        type.kind = std::is_signed_v<T> ? TypeKind::Int : TypeKind::UInt;
    } else if constexpr (std::is_floating_point_v<T>) {
        type.kind = TypeKind::Float;
    } else if constexpr (std::is_same_v<T, std::string>) {
        type.kind = TypeKind::Text;
    } else if constexpr (requires { typename ElementOf<T>::List; }) {
        using E = typename ElementOf<T>::List;
        static_assert(!std::is_same_v<E, bool>, "a list of bool has no addresses: use a list of int");
        type.kind = TypeKind::List;
        type.element = &TypeOf<E>;
        if constexpr (requires(T& list) { list.Items(); }) {
            type.count = [](const void* list) { return static_cast<const T*>(list)->Count(); };
            type.resize = [](void* list, int count) { static_cast<T*>(list)->Resize(count); };
        } else {
            type.count = [](const void* list) { return int(static_cast<const T*>(list)->size()); };
            type.resize = [](void* list, int count) { static_cast<T*>(list)->resize(size_t(count)); };
        }
        type.at = [](void* list, int index) -> void* { return &(*static_cast<T*>(list))[index]; };
        type.clear = [](void* list) { *static_cast<T*>(list) = T(); };
    } else if constexpr (requires { typename ElementOf<T>::Optional; }) {
        type.kind = TypeKind::Optional;
        type.element = &TypeOf<typename ElementOf<T>::Optional>;
        type.count = [](const void* optional) { return int(static_cast<const T*>(optional)->has_value()); };
        type.at = [](void* optional, int) -> void* { return &static_cast<T*>(optional)->value(); };
        type.emplace = [](void* optional, const void*) -> void* {
            auto& value = *static_cast<T*>(optional);
            return value ? &*value : &value.emplace();
        };
        type.visit = [](const void* optional, void* context, void (*entry)(void*, const void*, const void*)) {
            if (auto& value = *static_cast<const T*>(optional)) entry(context, nullptr, &*value);
        };
        type.clear = [](void* optional) { static_cast<T*>(optional)->reset(); };
    } else if constexpr (requires { typename ElementOf<T>::Key; }) {
        using K = typename ElementOf<T>::Key;
        static_assert(std::is_same_v<K, std::string> || std::is_integral_v<K> || std::is_enum_v<K>,
                      "a described map has texts, numbers or enums for keys");
        type.kind = TypeKind::Map;
        type.key = &TypeOf<K>;
        type.element = &TypeOf<typename ElementOf<T>::Value>;
        type.count = [](const void* map) { return static_cast<const T*>(map)->Count(); };
        type.emplace = [](void* map, const void* key) -> void* {
            return &static_cast<T*>(map)->GetOrAdd(*static_cast<const K*>(key));
        };
        type.visit = [](const void* map, void* context, void (*entry)(void*, const void*, const void*)) {
            for (auto& each : *static_cast<const T*>(map)) entry(context, &each.key, &each.value);
        };
        type.clear = [](void* map) { static_cast<T*>(map)->Clear(); };
    } else if constexpr (std::is_same_v<T, Bindings>) {
        type.kind = TypeKind::Bindings;
    } else if constexpr (std::is_same_v<T, Ref<Node>>) {
        type.kind = TypeKind::Node;
    } else if constexpr (requires { typename ElementOf<T>::Target; }) {
        using Target = typename ElementOf<T>::Target;
        type.kind = TypeKind::Component;
        type.setComponent = [](void* reference, Component* component) {
            Target* target = dynamic_cast<Target*>(component);
            *static_cast<T*>(reference) = target;
            return target != nullptr;
        };
        type.getComponent = [](const void* reference) {
            return dynamic_cast<Component*>(static_cast<const T*>(reference)->Get());
        };
    } else {
        static_assert(Described<T>, "the type has no field list, or a private one");
        type.kind = TypeKind::Record;
        type.fields = &FieldsOf<T>;
    }
    return type;
}
}  // namespace fields

template <class T>
const TypeInfo& TypeOf() {
    static const TypeInfo info = fields::Make<T>();
    return info;
}

#define VALUE_JSON(Type)                                        \
    template <>                                                 \
    struct ValueJson<Type> {                                    \
        static std::string Read(const Json& json, Type& value); \
        static Json Write(const Type& value);                   \
    }
VALUE_JSON(Json);  // any value, as it is
VALUE_JSON(Vector2);
VALUE_JSON(Vector3);
VALUE_JSON(Color);
VALUE_JSON(Range);
VALUE_JSON(Rect);
