#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

/// A picture behind a whole scene, in the middle of the window whatever its shape: it shows more of itself at
/// the sides, and grows where that is not enough. Until its atlas is there it is a plain colour.
class Backdrop : public Renderer {
public:
    bool HasPicture() const { return !m_sprite || m_sprite->IsBound(); }
    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;

    static void Describe(Fields<Backdrop>& fields);

private:
    Ptr<Sprite> m_sprite;
    Color m_color, m_plain;
};
