#pragma once
#include <coroutine>
#include <string_view>
#include <type_traits>

#include "engine/core/Object.h"

// What may be a coroutine: a static or free function, or a member of a class derived from `Object`, with
// parameters by value. Anything else could use memory that no longer exists when it resumes.
namespace coroutines {
template <class Arg, bool First>
constexpr bool IsAllowed() {
    using Plain = std::remove_cvref_t<Arg>;
    if constexpr (std::is_reference_v<Arg>)
        return First && std::is_base_of_v<Object, Plain>;
    else
        return !std::is_same_v<Plain, std::string_view>;
}
template <class... Args>
constexpr bool AreAllowed() {
    bool first = true;
    return ([&] {
        bool allowed = first ? IsAllowed<Args, true>() : IsAllowed<Args, false>();
        first = false;
        return allowed;
    }() && ...);
}

/// Keeps the memory of the object that the coroutine is a member of.
class Pin {
public:
    Pin() = default;
    template <class First, class... Rest>
    explicit Pin(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Object, std::remove_cv_t<First>>) {
            m_object = &first;
            m_object->Retain();
        }
    }
    Pin(const Pin&) = delete;
    Pin& operator=(const Pin&) = delete;
    ~Pin() { Drop(); }
    void Drop() {
        if (m_object) m_object->Release();
        m_object = nullptr;
    }

private:
    const Object* m_object = nullptr;
};
}  // namespace coroutines
