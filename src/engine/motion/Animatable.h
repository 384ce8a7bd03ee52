#pragma once
#include "engine/core/Ptr.h"

class Sprite;

/// What animations change on a node besides its transform. Renderers and widgets implement it.
class Animatable {
public:
    virtual ~Animatable() = default;
    virtual void SetAlpha(float alpha) = 0;
    virtual void SetSprite(Ptr<Sprite>) {}
};
