#pragma once
#include "engine/core/Component.h"

class SpriteRenderer;

/// Below a chest's picture: the chest's new look, which takes the place of the old one. The chest may still
/// change its own in its first frames.
class LockedChestTestGraphicSwap : public Component {
public:
    void Start() override;
    void Update() override;

private:
    void Swap();

    Ref<SpriteRenderer> originalArt, newArt;
    int m_updatedFrames = 0;
};
