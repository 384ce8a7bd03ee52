#include "ui/Component_StaysInView.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Static.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/UiWidget.h"

namespace {
/// How far a stretch must move to lie in another one; one that is too long begins where that begins.
float WayInto(float from, float to, float low, float high) {
    return std::max(low - from, std::min(0.f, high - to));
}
}  // namespace

void Component_StaysInView::LateUpdate() {
    Ref<Camera> camera = Camera::Main();
    Ref<UiWidget> widget = GetComponent<UiWidget>();
    if (!camera || !widget) return;
    GetNode()->SetLocalPosition(m_place);
    Rect view = camera->View(), rect = widget->LocalRect();
    Vector3 low = GetNode()->ToWorld({rect.x, rect.y}),
            high = GetNode()->ToWorld({rect.x + rect.width, rect.y + rect.height});
    GetNode()->SetPosition(GetNode()->Position() +
                           Vector3(WayInto(low.x, high.x, view.x, view.x + view.width),
                                   WayInto(low.y, high.y, view.y, view.y + view.height)));
}

void Component_KeepsOffFrame::Describe(Fields<Component_KeepsOffFrame>& fields) {
    fields.Add("sign", &Component_KeepsOffFrame::m_sign).Add("way", &Component_KeepsOffFrame::m_way);
}

namespace {
struct Signs {
    std::vector<Ref<Component_KeepsOffFrame>> all;
};
}  // namespace

void Component_KeepsOffFrame::Awake() {
    SceneStatic<Signs>().all.push_back(this);
}

/// Above the signs that stand below it there.
float Component_KeepsOffFrame::LowestPlace(float x) const {
    float lowest = m_place->y - m_way;
    for (const Ref<Component_KeepsOffFrame>& other : SceneStatic<Signs>().all) {
        if (!other || !other->m_place || !other->GetNode()->IsActiveInTree()) continue;
        const Vector3& place = *other->m_place;
        if (place.y < m_place->y && std::abs(place.x - x) < (m_sign.width + other->m_sign.width) / 2)
            lowest = std::max(lowest, place.y + other->m_sign.y + other->m_sign.height - m_sign.y);
    }
    return std::min(lowest, m_place->y);
}

void Component_KeepsOffFrame::LateUpdate() {
    // What tags and tabs take of a screen that is 1440 high. Below the middle of the thread hangs what runs.
    constexpr float k_left = 160, k_right = 150, k_top = 130, k_row = 115, k_rowEnd = 560, k_height = 1440;
    Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    if (!m_place) m_place = GetNode()->Position();  // whoever made it has set it down by now
    Rect view = camera->View();
    float unit = view.height / k_height;
    auto way = [&](float from, float length, float low, float high) {
        return Clamp(WayInto(from, from + length, low, high), -m_way, m_way);
    };
    Vector3 place = *m_place;
    float fromRow = (k_rowEnd - std::abs(place.x - view.x - view.width / 2) / unit) / k_row;
    float top = k_top + k_row * Clamp01(fromRow);
    place.x +=
        way(place.x + m_sign.x, m_sign.width, view.x + k_left * unit, view.x + view.width - k_right * unit);
    place.y += way(place.y + m_sign.y, m_sign.height, view.y, view.y + view.height - top * unit);
    if (place.y < m_place->y) place.y = std::max(place.y, LowestPlace(place.x));
    if (!(place == GetNode()->Position())) GetNode()->SetPosition(place);
}
