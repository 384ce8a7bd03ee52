#pragma once

/// Process-wide state: one value of `T`, made at its first use. The static fields of class `X` are
/// `X::Statics`, reached as `X::S()`, which returns `Static<Statics>()`.
namespace statics {
struct Slot {
    void* value = nullptr;
};
void* Make(Slot& slot, void* (*make)(), void (*destroy)(void*));

template <class T>
inline Slot slot;
}  // namespace statics

template <class T>
T& Static() {
    void* value = __atomic_load_n(&statics::slot<T>.value, __ATOMIC_ACQUIRE);
    if (!value) [[unlikely]]
        value = statics::Make(
            statics::slot<T>, []() -> void* { return new T(); },
            [](void* old) { delete static_cast<T*>(old); });
    return *static_cast<T*>(value);
}

/// Destroys every static value, the newest first; the next use makes it afresh.
void ResetStatics();
