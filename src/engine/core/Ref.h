#pragma once
#include <cstddef>
#include <type_traits>
#include <typeinfo>

#include "engine/core/Errors.h"
#include "engine/core/Object.h"

/// A checked reference that owns nothing. It equals none once its object is destroyed; using it then throws
/// `NoneError`. Cheap to copy and to test.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) {
        if (!object) return;
        const Object* handle;
        if constexpr (std::is_base_of_v<Object, T>)
            handle = object;
        else
            handle = &dynamic_cast<const Object&>(*object);  // throws for an object of another type
        m_object = object;
        m_index = handle->HandleIndex();
        m_generation = handle->HandleGeneration();
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other)
        : m_object(other.m_object), m_index(other.m_index), m_generation(other.m_generation) {}

    explicit operator bool() const { return handles::IsAlive(m_index, m_generation); }
    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }
    /// The object, or nullptr for none.
    T* Get() const { return *this ? m_object : nullptr; }
    /// The same object as another type; none when it isn't of that type.
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(Get());
    }

    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a ? a.m_index == b.m_index && a.m_generation == b.m_generation : !b;
    }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

    /// A number for hashing; equal references have equal numbers.
    uint64_t Id() const { return *this ? uint64_t(m_index) << 32 | m_generation : 0; }

private:
    template <class U>
    friend class Ref;

    T* Checked() const {
        if (!*this) [[unlikely]]
            ThrowNone(typeid(T).name());
        return m_object;
    }

    T* m_object = nullptr;
    uint32_t m_index = 0;
    uint32_t m_generation = 1;  // no object has index 0, whose generation stays 0, so this equals none
};
