#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

/// A picture behind a whole scene, centred in a window of any shape: wide windows show more of its sides, and
/// it is enlarged if that isn't enough. Until its atlas is loaded, it is a plain colour. Windows narrower
/// than 4:3 can keep more of one side.
class Backdrop : public Renderer {
public:
    bool HasPicture() const { return !m_sprite || m_sprite->IsBound(); }
    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

    static void Describe(Fields<Backdrop>& fields);

private:
    Ptr<Sprite> m_sprite;
    Color m_color, m_plain;
    float m_kept = 0.5f;  // from 0, the left side, to 1, the right one
};
