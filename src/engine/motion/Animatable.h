#pragma once
#include "engine/core/Ptr.h"

class Sprite;

/// What animations can change on a node besides its transform. Implemented by renderers and widgets.
class Animatable {
public:
    virtual ~Animatable() = default;
    virtual void SetAlpha(float alpha) = 0;
    virtual void SetSprite(Ptr<Sprite>) {}
};
