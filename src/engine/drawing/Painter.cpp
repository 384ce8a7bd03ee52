#include "engine/drawing/Painter.h"

#include "engine/drawing/Sprite.h"

void Painter::Whole(const Sprite& sprite, Rect place, const Matrix& matrix, const Tint& tint) {
    Cover(sprite, place, matrix, tint);
    Picture(*sprite.GetTexture(), sprite.Area(), place, matrix, tint);
}
