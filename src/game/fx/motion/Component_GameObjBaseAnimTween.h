#pragma once
#include "fx/motion/IdleAnimTween.h"

/// Moves whatever is not an object of the board, such as icons in menus, as long as it is enabled.
class Component_GameObjBaseAnimTween : public IdleAnimTween {
public:
    void Start() override;
    void Update() override;
    void StartAnim() override;
    void StopAnim() override;
    /// The span of the bob, if it begins here.
    UberBounds GetMovementBounds() const { return BoundsAround(GetNode()->LocalPosition()); }

private:
    bool m_animationPlaying = false;
};
