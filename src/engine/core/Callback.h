#pragma once
#include <cstddef>
#include <cstring>
#include <type_traits>
#include <utility>

#include "engine/core/Ref.h"

namespace callbacks {
/// A lambda with what it captured, shared by the copies of its callback.
struct Closure {
    uint32_t holders = 1;
    void (*destroy)(Closure*) = nullptr;
};
template <class F>
struct ClosureOf : Closure {
    explicit ClosureOf(F&& lambda) : function(std::move(lambda)) {
        destroy = [](Closure* self) { delete static_cast<ClosureOf*>(self); };
    }
    F function;
};
}  // namespace callbacks

template <class Signature>
class Callback;

/// A function to call later: a free function, a method of an object, or a lambda with its owner (`{this, [=]
/// { ... }}`). Once target or owner is destroyed, a call does nothing and returns the default. Two are equal
/// when they name the same function or method of the same target; a lambda equals only its own copies.
template <class R, class... Args>
class Callback<R(Args...)> {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    Callback(R (*function)(Args...)) {
        if (!function) return;
        Store(function);
        m_call = [](const Callback& self, Args... args) -> R {
            return self.template Load<R (*)(Args...)>()(std::forward<Args>(args)...);
        };
    }
    /// A lambda without captures.
    template <class F>
        requires(!std::is_pointer_v<F> && std::is_convertible_v<F, R (*)(Args...)>)
    Callback(F function) : Callback(static_cast<R (*)(Args...)>(function)) {}

    template <class T, class C>
    Callback(T* target, R (C::*method)(Args...)) : Callback(Ref<T>(target), method) {}
    template <class T, class C>
    Callback(Ref<T> target, R (C::*method)(Args...)) {
        Own(target.Get());
        if (!target) return;
        Store(Method<C, R (C::*)(Args...)>{static_cast<C*>(target.Get()), method});
        m_call = [](const Callback& self, Args... args) -> R {
            auto bound = self.template Load<Method<C, R (C::*)(Args...)>>();
            return (bound.target->*bound.method)(std::forward<Args>(args)...);
        };
    }
    template <class T, class F>
        requires(!std::is_member_pointer_v<F> && std::is_invocable_r_v<R, F&, Args...>)
    Callback(T* owner, F lambda) : Callback(Ref<T>(owner), std::move(lambda)) {}
    template <class T, class F>
        requires(!std::is_member_pointer_v<F> && std::is_invocable_r_v<R, F&, Args...>)
    Callback(Ref<T> owner, F lambda) {
        Own(owner.Get());
        if (!owner) return;
        m_closure = new callbacks::ClosureOf<F>(std::move(lambda));
        m_call = [](const Callback& self, Args... args) -> R {
            return static_cast<callbacks::ClosureOf<F>*>(self.m_closure)
                ->function(std::forward<Args>(args)...);
        };
    }

    Callback(const Callback& other)
        : m_owner(other.m_owner),
          m_hasOwner(other.m_hasOwner),
          m_call(other.m_call),
          m_closure(other.m_closure) {
        std::memcpy(m_storage, other.m_storage, sizeof m_storage);
        if (m_closure) __atomic_add_fetch(&m_closure->holders, 1, __ATOMIC_RELAXED);
    }
    Callback(Callback&& other) noexcept : Callback() { Swap(other); }
    Callback& operator=(Callback other) noexcept {
        Swap(other);
        return *this;
    }
    ~Callback() {
        if (m_closure && __atomic_sub_fetch(&m_closure->holders, 1, __ATOMIC_ACQ_REL) == 0)
            m_closure->destroy(m_closure);
    }

    /// False for none; a callback whose target is gone still counts as one.
    explicit operator bool() const { return m_call; }
    /// True when its owner or target is destroyed, even if it already was when this was made.
    bool IsStale() const { return m_hasOwner && !m_owner; }

    R operator()(Args... args) const {
        if (!m_call || IsStale()) return R();
        Held held(m_owner.Get());
        Callback kept(*this);  // the callee may replace or drop this callback
        return kept.m_call(kept, std::forward<Args>(args)...);
    }

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.m_call == b.m_call && a.m_closure == b.m_closure && a.m_owner.Id() == b.m_owner.Id() &&
               std::memcmp(a.m_storage, b.m_storage, sizeof a.m_storage) == 0;
    }

private:
    template <class C, class M>
    struct Method {
        C* target;
        M method;
    };
    /// Keeps the owner's memory while it is being called.
    struct Held {
        explicit Held(const Object* object) : object(object) {
            if (object) object->Retain();
        }
        ~Held() {
            if (object) object->Release();
        }
        const Object* object;
    };

    void Own(Object* owner) {
        m_owner = owner;
        m_hasOwner = true;
    }
    template <class V>
    void Store(V value) {
        static_assert(sizeof(V) <= sizeof m_storage);
        std::memcpy(m_storage, &value, sizeof value);
    }
    template <class V>
    V Load() const {
        V value;
        std::memcpy(&value, m_storage, sizeof value);
        return value;
    }
    void Swap(Callback& other) noexcept {
        std::swap(m_owner, other.m_owner);
        std::swap(m_hasOwner, other.m_hasOwner);
        std::swap(m_call, other.m_call);
        std::swap(m_closure, other.m_closure);
        std::swap(m_storage, other.m_storage);
    }

    Ref<Object> m_owner;
    bool m_hasOwner = false;
    R (*m_call)(const Callback&, Args...) = nullptr;
    callbacks::Closure* m_closure = nullptr;
    char m_storage[24] = {};
};
