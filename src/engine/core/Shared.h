#pragma once
#include <utility>

#include "engine/core/Ref.h"

/// One of several owners of a plain object, which lives as long as any of them. Using none throws
/// `NoneError`.
template <class T>
class Shared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    explicit Shared(T* object) : m_object(object) { Retain(); }  // if it has an owner; otherwise `Own`
    /// Takes over a new object from its maker.
    static Shared Own(T* made) {
        Shared owner;
        owner.m_object = made;
        return owner;
    }
    Shared(const Shared& other) : m_object(other.m_object) { Retain(); }
    Shared(Shared&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Shared(const Shared<U>& other) : m_object(other.Get()) {
        Retain();
    }
    Shared& operator=(Shared other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~Shared() {
        if (m_object) m_object->Release();
    }

    explicit operator bool() const { return m_object; }
    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }
    T* Get() const { return m_object; }
    operator Ref<T>() const { return m_object; }
    template <class U>
    Shared<U> As() const {
        return Shared<U>(dynamic_cast<U*>(m_object));
    }

    friend bool operator==(const Shared& a, const Shared& b) { return a.m_object == b.m_object; }
    friend bool operator==(const Shared& a, std::nullptr_t) { return !a.m_object; }

private:
    void Retain() {
        if (m_object) m_object->Retain();
    }
    T* Checked() const {
        if (!m_object) [[unlikely]]
            ThrowNone(typeid(T).name());
        return m_object;
    }

    T* m_object = nullptr;
};

/// Makes an object that its `Shared` owners hold.
template <class T, class... Args>
Shared<T> Make(Args&&... args) {
    return Shared<T>::Own(new T(std::forward<Args>(args)...));
}
