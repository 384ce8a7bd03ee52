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
    std::vector<Made> ofProcess, ofScene;

    void Destroy(std::vector<Made>& made) {
        std::lock_guard guard(lock);
        while (!made.empty()) {
            auto [slot, destroy] = made.back();
            made.pop_back();
            void* value = slot->value;
            destroy(value);  // still reachable during its destruction
            slot->value = nullptr;
        }
    }
};
Registry& TheRegistry() {
    static Registry* registry = new Registry;
    return *registry;
}
}  // namespace

void* Make(Slot& slot, Life life, void* (*make)(), void (*destroy)(void*)) {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    if (!slot.value) {
        void* value = make();
        __atomic_store_n(&slot.value, value, __ATOMIC_RELEASE);
        (life == Life::Scene ? registry.ofScene : registry.ofProcess).push_back({&slot, destroy});
    }
    return slot.value;
}
}  // namespace statics

void ResetStatics() {
    ResetSceneStatics();
    statics::TheRegistry().Destroy(statics::TheRegistry().ofProcess);
}
void ResetSceneStatics() {
    statics::TheRegistry().Destroy(statics::TheRegistry().ofScene);
}
