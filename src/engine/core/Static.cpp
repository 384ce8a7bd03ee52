#include "engine/core/Static.h"

#include <mutex>
#include <vector>

namespace statics {
namespace {
struct Made {
    Slot* slot;
    void (*destroy)(void*);
};
struct Registry {
    std::recursive_mutex lock;
    std::vector<Made> made;
};
Registry& TheRegistry() {
    static Registry* registry = new Registry;
    return *registry;
}
}  // namespace

void* Make(Slot& slot, void* (*make)(), void (*destroy)(void*)) {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    if (!slot.value) {
        void* value = make();
        __atomic_store_n(&slot.value, value, __ATOMIC_RELEASE);
        registry.made.push_back({&slot, destroy});
    }
    return slot.value;
}
}  // namespace statics

void ResetStatics() {
    auto& registry = statics::TheRegistry();
    std::lock_guard guard(registry.lock);
    while (!registry.made.empty()) {
        auto [slot, destroy] = registry.made.back();
        registry.made.pop_back();
        void* value = slot->value;
        destroy(value);  // while it is destroyed, it can still be reached
        slot->value = nullptr;
    }
}
