#include "fx/motion/Component_RotatesWithMovement.h"

#include "objects/merge/DrawnObject.h"

void Component_RotatesWithMovement::Start() {
    ZoRotator::Start();
    m_drawnObject = GetComponent<DrawnObject>();
}

Vector3 Component_RotatesWithMovement::Place() const {
    return m_drawnObject->m_root->Position();
}

/// Also its resting pose after other motions.
void Component_RotatesWithMovement::Turn(Quaternion rotation) {
    ZoRotator::Turn(rotation);
    m_drawnObject->m_originalRotation = rotation;
}

void Component_RotatesWithMovement::FlipIfNeeded() {
    // Objects that are only drawn can stroll, too.
    if (!m_drawnObject->ShouldCheckForSpriteFlip() && m_drawnObject->State() != MatchStateID::DrawOnly)
        return;
    Face(FlipTarget ? FlipTarget->X() - m_drawnObject->X() : Place().x - m_previousPosition.x);
}
