#include "engine/drawing/Backdrop.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Painter.h"

namespace {
constexpr float k_edge = 1.005f;  // the outermost pixels are half transparent
}  // namespace

void Backdrop::Draw(Painter& painter) {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    Rect view = camera->View();
    if (!m_sprite || !m_sprite->IsBound())
        return painter.Picture(painter.White(), {0, 0, 1, 1}, view, {}, TintOf(m_plain));
    Vector2 size = m_sprite->Size(), middle = view.Center();
    size *= k_edge * std::max(view.width / size.x, view.height / size.y);
    middle.x += (0.5f - m_kept) * std::max(view.height * 4 / 3 - view.width, 0.f);
    painter.Whole(*m_sprite, {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}, {},
                  TintOf(m_color));
}

Bounds Backdrop::LocalBounds() const {
    constexpr Rect everywhere{-5000, -5000, 10000, 10000};
    return FlatBox(everywhere);
}

void Backdrop::Describe(Fields<Backdrop>& fields) {
    fields.Add("sprite", &Backdrop::m_sprite)
        .Add("color", &Backdrop::m_color)
        .Add("plain", &Backdrop::m_plain)
        .Add("kept", &Backdrop::m_kept)
        .Inherit<Renderer>();
}
