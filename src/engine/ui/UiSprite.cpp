#include "engine/ui/UiSprite.h"

#include <cmath>
#include <numbers>

#include "engine/drawing/Painter.h"
#include "engine/drawing/Texture.h"

namespace {
/// A part of a rectangle: `from` and `to` go from 0 to 1 along it.
Rect Part(const Rect& rect, Vector2 from, Vector2 to) {
    return {rect.x + rect.width * from.x, rect.y + rect.height * from.y, rect.width * (to.x - from.x),
            rect.height * (to.y - from.y)};
}

/// Returns where slicing puts a point of the picture; the edges of the slices are given for both.
float Sliced(float point, const float (&picture)[4], const float (&widget)[4]) {
    int slice = point < picture[1] ? 0 : point < picture[2] ? 1 : 2;
    return widget[slice] + (point - picture[slice]) * (widget[slice + 1] - widget[slice]) /
                               (picture[slice + 1] - picture[slice]);
}

/// The largest rectangle with these proportions inside another one, aligned at the pivot.
Rect Fitted(const Rect& room, Vector2 size, Vector2 pivot) {
    if (size.x <= 0 || size.y <= 0) return room;
    Vector2 fitted = size * std::min(room.width / size.x, room.height / size.y);
    return {room.x + (room.width - fitted.x) * pivot.x, room.y + (room.height - fitted.y) * pivot.y, fitted.x,
            fitted.y};
}
}  // namespace

void UiSprite::Draw(Painter& painter) {
    if (!m_sprite || !m_sprite->IsBound()) return;
    if (m_type == UiSpriteType::Sliced) return DrawSliced(painter);
    const Matrix& matrix = GetNode()->WorldMatrix();
    Rect place = LocalRect(), area = m_sprite->Area();
    if (m_type == UiSpriteType::Fitted) place = Fitted(place, m_sprite->PixelSize(), Pivot());
    if (m_type == UiSpriteType::Filled) {
        if (m_fill >= UiFill::Clockwise) return DrawRadial(painter);
        float share = m_fillAmount;
        // Positions grow upwards, texture coordinates downwards.
        Vector2 from{m_fill == UiFill::Left ? 1 - share : 0, m_fill == UiFill::Down ? 1 - share : 0};
        Vector2 to{m_fill == UiFill::Right ? share : 1, m_fill == UiFill::Up ? share : 1};
        place = Part(place, from, to);
        area = Part(area, {from.x, 1 - to.y}, {to.x, 1 - from.y});
    } else if (!m_mirrored) {
        return painter.Whole(*m_sprite, place, matrix, FinalTint());
    }
    if (m_mirrored) area = {area.x + area.width, area.y, -area.width, area.height};
    painter.Picture(*m_sprite->GetTexture(), area, place, matrix, FinalTint());
}

void UiSprite::DrawSliced(Painter& painter) const {
    const Sprite::Borders& borders = m_sprite->GetBorders();
    Rect place = LocalRect(), area = m_sprite->Area();
    Vector2 pixels = m_sprite->PixelSize();
    // If the widget is smaller than its borders, these are squeezed.
    float squeezeX = std::min(1.f, place.width / std::max(borders.left + borders.right, 1e-3f));
    float squeezeY = std::min(1.f, place.height / std::max(borders.top + borders.bottom, 1e-3f));
    float xs[] = {0, borders.left * squeezeX, place.width - borders.right * squeezeX, place.width};
    float ys[] = {0, borders.top * squeezeY, place.height - borders.bottom * squeezeY,
                  place.height};  // from the top
    float us[] = {0, borders.left / pixels.x, 1 - borders.right / pixels.x, 1};
    // A narrow middle shows a part of the picture's own: if squeezed, it would be drawn from a smaller
    // version of the picture, with softer edges than those beside it.
    float middle = std::min((xs[2] - xs[1]) / pixels.x, us[2] - us[1]);
    float vs[] = {0, borders.top / pixels.y, 1 - borders.bottom / pixels.y, 1};
    const Matrix& matrix = GetNode()->WorldMatrix();
    Tint tint = FinalTint();
    // The painter only knows where a sprite as a whole has its solid part, a rectangle. So it gets the place
    // where the whole would be if it was stretched evenly until that part is where slicing puts it. If the
    // middle is narrow, its picture is cut, and the part would be elsewhere.
    const std::vector<Vector2>& solid = m_sprite->GetSolid().nearby;
    if (solid.size() == 4 && middle == us[2] - us[1]) {
        auto sliced = [&](Vector2 at) {
            return Vector2{Sliced(at.x, us, xs), place.height - Sliced(1 - at.y, vs, ys)};
        };
        Vector2 side = solid[2] - solid[0], from = sliced(solid[0]), way = sliced(solid[2]) - from;
        Vector2 whole{way.x / side.x, way.y / side.y};
        painter.Cover(*m_sprite,
                      {place.x + from.x - solid[0].x * whole.x, place.y + from.y - solid[0].y * whole.y,
                       whole.x, whole.y},
                      matrix, tint);
    }
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            float width = xs[column + 1] - xs[column], height = ys[row + 1] - ys[row];
            if (width <= 0 || height <= 0) continue;
            float right = column == 1 ? us[1] + middle : us[column + 1];
            painter.Picture(*m_sprite->GetTexture(), Part(area, {us[column], vs[row]}, {right, vs[row + 1]}),
                            {place.x + xs[column], place.y + place.height - ys[row + 1], width, height},
                            matrix, tint);
        }
}

void UiSprite::DrawRadial(Painter& painter) const {
    Rect place = LocalRect(), area = m_sprite->Area();
    const Matrix& matrix = GetNode()->WorldMatrix();
    /// The point on the rectangle's edge in a given direction, measured from the top.
    auto edge = [&](float turn) {
        float angle = turn * 2 * std::numbers::pi_v<float>;
        Vector2 way{std::sin(angle), std::cos(angle)};
        if (m_fill == UiFill::Counterclockwise) way.x = -way.x;
        return Vector2(0.5f, 0.5f) + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    };
    auto corner = [&](Vector2 at) {
        return Painter::Corner{matrix.Point({place.x + at.x * place.width, place.y + at.y * place.height}),
                               {area.x + at.x * area.width, area.y + (1 - at.y) * area.height},
                               {}};
    };
    constexpr float k_step = 0.125f;  // small enough to hit the rectangle's corners
    for (float from = 0; from < m_fillAmount; from += k_step) {
        float to = std::min(from + k_step, m_fillAmount);
        Painter::Corner middle = corner({0.5f, 0.5f}), first = corner(edge(from)), last = corner(edge(to));
        painter.Corners(*m_sprite->GetTexture(), {middle, first, last, last}, FinalTint());
    }
}

void UiSprite::Describe(Fields<UiSprite>& fields) {
    fields.Add("sprite", &UiSprite::m_sprite).Add("type", &UiSprite::m_type).Add("fill", &UiSprite::m_fill);
    fields.Add("fillAmount", &UiSprite::m_fillAmount).Add("mirrored", &UiSprite::m_mirrored);
    fields.Inherit<UiWidget>();
}

void UiPicture::Draw(Painter& painter) {
    constexpr float k_mostCopies = 64;  // in each direction
    const Texture* texture = m_texture ? m_texture.Get() : m_sprite ? m_sprite->GetTexture() : nullptr;
    if (!texture) return;
    Rect whole = m_texture ? Rect{0, 0, 1, 1} : m_sprite->Area(), place = LocalRect();
    Vector2 start{m_area.x - std::floor(m_area.x), m_area.y - std::floor(m_area.y)};
    Vector2 size{std::min(m_area.width, k_mostCopies), std::min(m_area.height, k_mostCopies)};
    for (float row = 0; row < start.y + size.y; ++row)
        for (float column = 0; column < start.x + size.x; ++column) {
            // The visible part of this copy.
            Vector2 from{std::max(start.x - column, 0.f), std::max(start.y - row, 0.f)};
            Vector2 to{std::min(start.x + size.x - column, 1.f), std::min(start.y + size.y - row, 1.f)};
            Vector2 low{(column + from.x - start.x) / size.x, 1 - (row + to.y - start.y) / size.y};
            Vector2 high{(column + to.x - start.x) / size.x, 1 - (row + from.y - start.y) / size.y};
            painter.Picture(*texture, Part(whole, from, to), Part(place, low, high), GetNode()->WorldMatrix(),
                            FinalTint());
        }
}
void UiPicture::Describe(Fields<UiPicture>& fields) {
    fields.Add("sprite", &UiPicture::m_sprite).Add("area", &UiPicture::m_area).Inherit<UiWidget>();
}
