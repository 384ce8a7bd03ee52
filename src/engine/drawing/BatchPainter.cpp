#include "engine/drawing/BatchPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"

namespace {
int16_t Steps(float value, float steps) {
    return int16_t(std::clamp(value * steps, -32000.f, 32000.f));
}

Painter::Corner Between(const Painter::Corner& a, const Painter::Corner& b, float share) {
    return {a.world + (b.world - a.world) * share, a.texture + (b.texture - a.texture) * share,
            Lerp(a.color, b.color, share)};
}
}  // namespace

void BatchPainter::Begin(Vector2 canvas) {
    m_frame.canvas = canvas;
    m_frame.corners.clear();
    m_frame.coverCorners.clear();
    m_frame.batches.clear();
    m_used.clear();
}

void BatchPainter::Show(Rect world) {
    m_view = {world.x, world.y};
    m_scale = world.height > 0 ? m_frame.canvas.y / world.height : 0;
    m_isClipping = false;
}

void BatchPainter::Use(const Texture& texture) {
    unsigned name = texture.Name();
    if (!m_frame.batches.empty() && m_frame.batches.back().texture == name) return;
    m_frame.batches.push_back({m_frame.corners.size(), name});
    m_used.emplace_back(&texture);
}

BatchPainter::Box BatchPainter::ToPixels(Rect place, const Matrix& matrix) const {
    return {ToPixels(matrix.Point({place.x, place.y})), Vector2(matrix.x) * (place.width * m_scale),
            Vector2(matrix.y) * (place.height * m_scale)};
}

void BatchPainter::Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                           const Tint& tint) {
    auto [origin, right, up] = ToPixels(place, matrix);
    float left = area.x, top = area.y, far = area.x + area.width, bottom = area.y + area.height;
    Add(texture,
        {{origin, {left, bottom}, {}},
         {origin + right, {far, bottom}, {}},
         {origin + right + up, {far, top}, {}},
         {origin + up, {left, top}, {}}},
        tint);
}

void BatchPainter::Cover(const Sprite& sprite, Rect place, const Matrix& matrix, const Tint& tint) {
    constexpr float k_leastArea = 1000;  // pixels; the covers of smaller pictures cost more than they save
    const Sprite::Solid& solid = sprite.GetSolid();
    // There is nothing below the first shape.
    if (solid.nearby.empty() || tint.color.a < 1 || m_frame.corners.empty()) return;
    int number = NumberOfCovers() + 1;
    if (number > Batches::k_mostCovers) return;
    Box box = ToPixels(place, matrix);
    float area = std::abs(box.right.x * box.up.y - box.right.y * box.up.x);
    if (area < k_leastArea) return;

    // As the card does, count the texels from one pixel to the next, to the right and upwards. If there are
    // too many, it uses the smallest copy of the picture.
    const Texture& texture = *sprite.GetTexture();
    Vector2 across = box.up * (sprite.Area().width * float(texture.Width()) / area);
    Vector2 along = box.right * (sprite.Area().height * float(texture.Height()) / area);
    float texels = std::max(std::hypot(across.x, along.x), std::hypot(across.y, along.y));
    const std::vector<Vector2>& part =
        texels < std::exp2(1 + Batches::k_sharpness) ? solid.nearby : solid.afar;
    auto placed = [&](Vector2 corner) { return box.origin + box.right * corner.x + box.up * corner.y; };
    auto isVisible = [&](Vector2 corner) { return m_clip.Contains(placed(corner)); };
    if (m_isClipping && !std::ranges::all_of(part, isVisible)) return;
    for (size_t i = 1; i + 1 < part.size(); ++i)
        for (Vector2 corner : {part[0], part[i], part[i + 1]})
            m_frame.coverCorners.push_back({placed(corner), float(number)});
}

void BatchPainter::Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) {
    Corner placed[4];
    for (int i = 0; i < 4; ++i)
        placed[i] = {ToPixels(corners[i].world), corners[i].texture, corners[i].color};
    Add(texture, placed, tint);
}

void BatchPainter::Clip(const std::optional<Rect>& world) {
    m_isClipping = bool(world);
    if (!world) return;
    Vector2 corner = ToPixels({world->x, world->y});
    m_clip = {corner.x, corner.y, world->width * m_scale, world->height * m_scale};
}

const Texture& BatchPainter::White() {
    return *m_white;
}

void BatchPainter::Add(const Texture& texture, const Corner (&corners)[4], const Tint& tint) {
    bool isCut = false;
    if (m_isClipping) {
        Vector2 least = corners[0].world, most = least;
        for (const Corner& corner : corners) {
            least = {std::min(least.x, corner.world.x), std::min(least.y, corner.world.y)};
            most = {std::max(most.x, corner.world.x), std::max(most.y, corner.world.y)};
        }
        float right = m_clip.x + m_clip.width, top = m_clip.y + m_clip.height;
        if (most.x <= m_clip.x || most.y <= m_clip.y || least.x >= right || least.y >= top) return;
        isCut = least.x < m_clip.x || least.y < m_clip.y || most.x > right || most.y > top;
    }
    Batches::Corner common{};
    common.hue = Steps(std::remainder(tint.hue, 360.f), Batches::k_hueSteps);
    common.saturation = tint.isFlat ? Batches::k_flat : Steps(tint.saturation, Batches::k_factorSteps);
    common.value = Steps(tint.value, Batches::k_factorSteps);
    common.covers = int16_t(NumberOfCovers());
    Use(texture);
    if (isCut) {
        AddClipped({corners[0], corners[1], corners[2]}, common, tint.color);
        AddClipped({corners[0], corners[2], corners[3]}, common, tint.color);
    } else {
        for (const Corner& corner : corners) AddCorner(corner, common, tint.color);
    }
    m_frame.batches.back().end = m_frame.corners.size();
}

void BatchPainter::AddClipped(const Corner (&triangle)[3], const Batches::Corner& common,
                              const Color& color) {
    std::vector<Corner> shape(triangle, triangle + 3);
    // Each edge of the clipping rectangle in turn cuts the shape; `inside` is the distance from the edge.
    auto cut = [&](auto inside) {
        std::vector<Corner> rest;
        for (size_t i = 0; i < shape.size(); ++i) {
            const Corner &from = shape[i], &to = shape[(i + 1) % shape.size()];
            float a = inside(from.world), b = inside(to.world);
            if (a >= 0) rest.push_back(from);
            if ((a >= 0) != (b >= 0)) rest.push_back(Between(from, to, a / (a - b)));
        }
        shape.swap(rest);
    };
    cut([&](Vector2 p) { return p.x - m_clip.x; });
    cut([&](Vector2 p) { return m_clip.x + m_clip.width - p.x; });
    cut([&](Vector2 p) { return p.y - m_clip.y; });
    cut([&](Vector2 p) { return m_clip.y + m_clip.height - p.y; });
    // A fan of pieces with four corners each; the last one may repeat a corner.
    for (size_t i = 1; i + 1 < shape.size(); i += 2)
        for (size_t corner : {size_t(0), i, i + 1, std::min(i + 2, shape.size() - 1)})
            AddCorner(shape[corner], common, color);
}

void BatchPainter::AddCorner(const Corner& corner, const Batches::Corner& common, const Color& color) {
    Batches::Corner& vertex = m_frame.corners.emplace_back(common);
    vertex.pixel = corner.world;
    vertex.texture = corner.texture;
    float alpha = Clamp01(corner.color.a * color.a);
    auto byte = [](float part) { return uint8_t(part * 255 + 0.5f); };
    vertex.color[0] = byte(Clamp01(corner.color.r * color.r) * alpha);
    vertex.color[1] = byte(Clamp01(corner.color.g * color.g) * alpha);
    vertex.color[2] = byte(Clamp01(corner.color.b * color.b) * alpha);
    vertex.color[3] = byte(alpha);
}
