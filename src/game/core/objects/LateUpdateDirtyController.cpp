#include "core/objects/LateUpdateDirtyController.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"

namespace {
struct Current {
    Ref<LateUpdateDirtyController> controller;
};
}  // namespace

Ref<LateUpdateDirtyController> LateUpdateDirtyController::Instance() {
    Ref<LateUpdateDirtyController> controller = Static<Current>().controller;
    if (!controller) LogError("LaterUpdateDirtyController is not initialized");
    return controller;
}

void LateUpdateDirtyController::Awake() {
    Static<Current>().controller = this;
}

void LateUpdateDirtyController::Register(Ref<IDirtyable> dirtyable) {
    if (auto controller = Instance()) controller->_dirtyables.Add(dirtyable);
}
void LateUpdateDirtyController::UnRegister(Ref<IDirtyable> dirtyable) {
    if (auto controller = Instance()) controller->_dirtyables.Remove(dirtyable);
}

void LateUpdateDirtyController::LateUpdate() {
    for (Ref<IDirtyable> dirtyable : _dirtyables) {
        if (!dirtyable || !dirtyable->IsDirty()) continue;
        dirtyable->LateUpdate();
        dirtyable->ResetDirty();
    }
}
