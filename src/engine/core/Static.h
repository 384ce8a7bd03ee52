#pragma once

/// Process-wide state: one value of `T`, made at its first use. The static fields of class `X` are
/// `X::Statics`, reached as `X::S()`, which returns `Static<Statics>()`.
///
/// State that lives only as long as a scene comes from `SceneStatic<T>()`: the scene loader destroys it once
/// all nodes of the old scene are gone, before the first node of the new scene wakes.
namespace statics {
enum class Life { Process, Scene };
struct Slot {
    void* value = nullptr;
};
void* Make(Slot& slot, Life life, void* (*make)(), void (*destroy)(void*));

template <class T, Life life>
inline Slot slot;

template <class T, Life life>
T& Get() {
    void* value = __atomic_load_n(&slot<T, life>.value, __ATOMIC_ACQUIRE);
    if (!value) [[unlikely]]
        value = Make(
            slot<T, life>, life, []() -> void* { return new T(); },
            [](void* old) { delete static_cast<T*>(old); });
    return *static_cast<T*>(value);
}
}  // namespace statics

template <class T>
T& Static() {
    return statics::Get<T, statics::Life::Process>();
}
template <class T>
T& SceneStatic() {
    return statics::Get<T, statics::Life::Scene>();
}

/// Destroys every static value, newest first; the next use creates it afresh.
void ResetStatics();
/// The same for those that belong to a scene.
void ResetSceneStatics();
