#include "engine/core/Object.h"

#include <mutex>
#include <vector>

#include "engine/core/Errors.h"

namespace handles {
uint32_t generations[k_capacity];

namespace {
struct Table {
    std::mutex lock;
    std::vector<uint32_t> free;
    uint32_t used = 1;  // index 0 is the handle for none
};
// Never destroyed: objects may outlive every static.
Table& TheTable() {
    static Table* table = new Table;
    return *table;
}
}  // namespace
}  // namespace handles

Object::Object() {
    auto& table = handles::TheTable();
    std::lock_guard guard(table.lock);
    if (!table.free.empty()) {
        m_index = table.free.back();
        table.free.pop_back();
    } else {
        if (table.used == handles::k_capacity) throw Error("too many objects");
        m_index = table.used++;
    }
    m_generation = __atomic_add_fetch(&handles::generations[m_index], 1, __ATOMIC_RELEASE);
}

Object::~Object() {
    EndReferences();
}

void Object::EndReferences() const {
    if (!IsAlive()) return;
    auto& table = handles::TheTable();
    std::lock_guard guard(table.lock);
    // An index whose generations are used up is never handed out again.
    if (__atomic_add_fetch(&handles::generations[m_index], 1, __ATOMIC_RELEASE) < ~0u - 2)
        table.free.push_back(m_index);
}

void Object::Free() const {
    EndReferences();
    delete this;
}
