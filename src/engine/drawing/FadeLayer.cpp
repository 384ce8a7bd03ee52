#include "engine/drawing/FadeLayer.h"

#include "engine/drawing/Painter.h"
#include "engine/drawing/Stage.h"

namespace {
constexpr Rect k_everywhere{-5000, -5000, 10000, 10000};
}  // namespace

FadeLayer::FadeLayer() {
    SetQueue(Stage::k_lastQueue);
}

void FadeLayer::Draw(Painter& painter) {
    if (m_opacity > 0)
        painter.Picture(painter.White(), {0, 0, 1, 1}, k_everywhere, GetNode()->WorldMatrix(),
                        TintOf({0, 0, 0, m_opacity}));
}
Bounds FadeLayer::LocalBounds() const {
    return FlatBox(k_everywhere);
}
