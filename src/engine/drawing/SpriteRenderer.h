#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"
#include "engine/motion/Animatable.h"

/// Draws a sprite at its node, or nothing until the sprite's atlas is loaded.
class SpriteRenderer final : public Renderer, public Animatable {
public:
    Ptr<Sprite> GetSprite() const { return m_sprite; }
    void SetSprite(Ptr<Sprite> sprite) override {
        if (m_sprite != sprite) BoxChanged();
        m_sprite = sprite;
    }
    Color GetColor() const { return m_color; }
    void SetColor(Color color) { m_color = color; }
    void SetAlpha(float alpha) override { m_color.a = alpha; }

    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;
    bool TellsOfItsBox() const override { return true; }

    static void Describe(Fields<SpriteRenderer>& fields);

private:
    Ptr<Sprite> m_sprite;
    Color m_color;
};
