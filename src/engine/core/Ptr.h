#pragma once
#include <cstddef>
#include <type_traits>
#include <typeinfo>

#include "engine/core/Errors.h"

/// A reference to a definition that lives as long as the process. Using none throws `NoneError`.
template <class T>
class Ptr {
public:
    Ptr() = default;
    Ptr(std::nullptr_t) {}
    Ptr(T* object) : m_object(object) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ptr(Ptr<U> other) : m_object(other.Get()) {}

    explicit operator bool() const { return m_object; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!m_object) [[unlikely]]
            ThrowNone(typeid(T).name());
        return *m_object;
    }
    T* Get() const { return m_object; }
    friend bool operator==(Ptr, Ptr) = default;

private:
    T* m_object = nullptr;
};
