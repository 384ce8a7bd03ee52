#include "fx/motion/Component_LocalPositionFixer.h"

#include "engine/core/Scene.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "objects/merge/DrawnObject.h"

void Component_LocalPositionFixer::Start() {
    m_owner = GetComponent<DrawnObject>();
    m_baseTween = GetComponent<Component_BaseAnimTween>();
    if (m_owner) m_localPositionAnimTarget = m_owner->m_localPositionAnimTarget;
}

void Component_LocalPositionFixer::Update() {
    if (!m_owner || !m_baseTween || !m_localPositionAnimTarget) return Destroy(Ref<Component>(this));
    if (m_frameDelay > 0) {
        if (--m_frameDelay > 0) return;
        std::optional<UberBounds> bounds = m_baseTween->GetMovementBounds();
        if (!bounds) {
            m_frameDelay = k_frameDelay;
            return;
        }
        m_allowedTweenMovementBounds = *bounds;
    }
    const UberBounds& span = m_allowedTweenMovementBounds;
    Vector3 place = m_localPositionAnimTarget->LocalPosition();
    if (!span.Contains(place))
        m_localPositionAnimTarget->SetLocalPosition(
            {Clamp(place.x, span.Left, span.Right), Clamp(place.y, span.Bottom, span.Top), place.z});
}
