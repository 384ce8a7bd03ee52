#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/EngineRandom.h"
#include "engine/drawing/SpriteRenderer.h"

/// Shows one of several pictures at random.
class Component_RandomizedSprite : public Component {
public:
    void Awake() override {
        if (spriteRenderer && !sprites.empty())
            spriteRenderer->SetSprite(sprites[size_t(EngineRandom::Int(0, int(sprites.size())))]);
        if (HideAfterAwake) GetNode()->SetActive(false);
    }
    static void Describe(Fields<Component_RandomizedSprite>& fields) {
        fields.Add<&Component_RandomizedSprite::spriteRenderer>()
            .Add<&Component_RandomizedSprite::sprites>()
            .Add<&Component_RandomizedSprite::HideAfterAwake>();
    }

private:
    Ref<SpriteRenderer> spriteRenderer;
    std::vector<Ptr<Sprite>> sprites;
    bool HideAfterAwake = false;
};
