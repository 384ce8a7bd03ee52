#pragma once
#include "fx/motion/IdleAnimTween.h"

/// Moves things that aren't objects on the board, such as icons in menus, while it is enabled.
class Component_GameObjBaseAnimTween : public IdleAnimTween {
public:
    void Start() override;
    void Update() override;
    void StartAnim() override;
    void StopAnim() override;
    /// The range of the bob, if it starts here.
    UberBounds GetMovementBounds() const { return BoundsAround(GetNode()->LocalPosition()); }

private:
    bool m_animationPlaying = false;
};
