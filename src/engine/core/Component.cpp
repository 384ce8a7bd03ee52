#include "engine/core/Component.h"

#include "engine/core/Cancel.h"
#include "engine/core/World.h"

CancelToken Component::GetDestroyToken() const {
    return CancelToken(Ref<Object>(const_cast<Component*>(this)));
}
CancelToken Component::WhileOn() const {
    return {Ref<Object>(const_cast<Component*>(this)), m_timesOff};
}

void Component::SetUpdating(bool updating) {
    World::Get().SetUpdating(*this, updating);
}
void Component::SetEnabled(bool enabled) {
    if (m_enabled == enabled) return;
    m_enabled = enabled;
    if (m_node) World::Get().Refresh(*this);
}
