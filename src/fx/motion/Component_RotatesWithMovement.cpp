#include "fx/motion/Component_RotatesWithMovement.h"

#include "objects/merge/DrawnObject.h"

void Component_RotatesWithMovement::Start() {
    ZoRotator::Start();
    m_drawnObject = GetComponent<DrawnObject>();
}

Vector3 Component_RotatesWithMovement::Place() const {
    return m_drawnObject->m_root->Position();
}

void Component_RotatesWithMovement::FlipIfNeeded() {
    switch (m_drawnObject->State()) {
        case MatchStateID::Idle:
        case MatchStateID::SwoopingToCell:
        case MatchStateID::SwoopingToOffGridLocation:
        case MatchStateID::PostSwoopStillSelected:
        case MatchStateID::ReservedForMatchRecheck:
        case MatchStateID::FlyingToUI:
        case MatchStateID::Farming:
        case MatchStateID::Frozen:
        case MatchStateID::DrawOnly: break;
        default: return;
    }
    Face(FlipTarget ? FlipTarget->X() - m_drawnObject->X() : Place().x - m_previousPosition.x);
}
