#pragma once
#include "engine/drawing/SpriteRenderer.h"

/// A picture behind a whole scene, in the middle of the window whatever its shape: it shows more of itself at
/// the sides, and grows where that is not enough. Until its atlas is there it is a plain colour.
class Backdrop : public SpriteRenderer {
public:
    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;
    bool TellsOfItsBox() const override { return false; }

    static void Describe(Fields<Backdrop>& fields);

private:
    Color m_plain;
};
