#pragma once
#include <cstdint>

/// The alive test of all references: one generation number per living object.
namespace handles {
inline constexpr uint32_t k_capacity = 1u << 24;
extern uint32_t generations[k_capacity];

inline bool IsAlive(uint32_t index, uint32_t generation) {
    return __atomic_load_n(&generations[index], __ATOMIC_ACQUIRE) == generation;
}
}  // namespace handles

/// The base of everything that `Ref` can point to and that may have tasks as members.
/// Its memory is freed when the last holder lets go: its maker, the scene, a `Shared`, or a task still
/// running.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    bool IsAlive() const { return handles::IsAlive(m_index, m_generation); }
    uint32_t HandleIndex() const { return m_index; }
    uint32_t HandleGeneration() const { return m_generation; }

    void Retain() const { __atomic_add_fetch(&m_holders, 1, __ATOMIC_RELAXED); }
    void Release() const {
        if (__atomic_sub_fetch(&m_holders, 1, __ATOMIC_ACQ_REL) == 0) Free();
    }

protected:
    /// Makes every reference to this object equal none.
    void EndReferences() const;

private:
    void Free() const;

    uint32_t m_index = 0;
    uint32_t m_generation = 0;
    mutable uint32_t m_holders = 1;  // the maker's hold, which it passes on
};
