#pragma once
#include "engine/core/Component.h"

class SpriteRenderer;

/// On a chest's new picture, below the old one: shows itself instead. The chest may still switch the old one
/// on in its first frames.
class LockedChestTestGraphicSwap : public Component {
public:
    void Start() override;
    void Update() override;

private:
    void Swap();

    Ref<SpriteRenderer> originalArt, newArt;
    int m_updatedFrames = 0;
};
