#include "ui/Component_StaysInView.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/UiWidget.h"
#include "fx/RoomOverBoard.h"
#include "objects/merge/DrawnObject.h"

void Component_StaysInView::LateUpdate() {
    Ref<Camera> camera = Camera::Main();
    Ref<UiWidget> widget = GetComponent<UiWidget>();
    if (!camera || !widget) return;
    GetNode()->SetLocalPosition(m_place);
    Rect rect = widget->LocalRect();
    Vector3 low = GetNode()->ToWorld({rect.x, rect.y}),
            size = GetNode()->ToWorld({rect.x + rect.width, rect.y + rect.height}) - low;
    Vector2 way = RoomOverBoard::WayInto({low.x, low.y, size.x, size.y},
                                         RoomOverBoard::ViewWithin(*camera, RoomOverBoard::k_allOfFrame));
    GetNode()->SetPosition(GetNode()->Position() + Vector3(way));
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

Rect Component_KeepsOffFrame::PlaceAfter(Vector2 way) const {
    return {m_place->x + m_sign.x + way.x, m_place->y + m_sign.y + way.y, m_sign.width, m_sign.height};
}

Rect Component_KeepsOffFrame::PlacePastOthers(Vector2 way) const {
    std::vector<Rect> taken;
    bool isEarlier = true;
    for (const Ref<Component_KeepsOffFrame>& other : SceneStatic<Signs>().all) {
        if (other == this) isEarlier = false;
        if (!other || other == this || !other->IsShown() || !other->m_taken) continue;
        if (other->m_away < m_away || (other->m_away == m_away && isEarlier))
            taken.push_back(*other->m_taken);
    }
    return RoomOverBoard::Beyond(taken, PlaceAfter(way), way.y > 0);
}

bool Component_KeepsOffFrame::WaitsAtEdge(const Rect& view) const {
    constexpr float k_largest = 0.25f;  // of the view: players looking closely aren't disturbed
    auto distance = [middle = view.Center()](const Component_KeepsOffFrame& sign) {
        return (Vector2(*sign.m_place) - middle).Length();
    };
    return m_asksForTap && m_sign.height < k_largest * view.height &&
           std::ranges::none_of(SceneStatic<Signs>().all, [&](const Ref<Component_KeepsOffFrame>& other) {
               return other && other->m_asksForTap && other->IsShown() && distance(*other) < distance(*this);
           });
}

void Component_KeepsOffFrame::LateUpdate() {
    constexpr float k_bottom = 24, k_secondsToLeave = 0.15f;
    Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    auto object = GetComponent<DrawnObject>();  // it keeps its own node where animations leave it
    Ref<Node> moved = object ? object->m_localPositionAnimTarget : GetNode();
    bool isNew = !m_place;
    if (isNew) m_place = moved->Position();  // by now it has been placed
    Rect view = camera->View(), own = PlaceAfter({});
    RoomOverBoard::Frame frame =
        RoomOverBoard::WithWhatRuns(RoomOverBoard::k_allOfFrame, *camera, m_place->x);
    frame.bottom = k_bottom;
    Vector2 way = RoomOverBoard::WayInto(own, RoomOverBoard::ViewWithin(*camera, frame));
    Vector2 inside{Clamp(way.x, -m_way.x, m_way.x), Clamp(way.y, -m_way.y, m_way.y)};
    m_away = way.Length();
    bool hasRoom = inside == way && (m_away == 0 || PlacePastOthers(way).y == PlaceAfter(way).y);
    if (!hasRoom && WaitsAtEdge(view)) {
        inside = {way.x, PlacePastOthers(way).y - own.y};
        hasRoom = true;
    }
    m_taken = hasRoom ? std::optional(PlaceAfter(inside)) : std::nullopt;
    Vector2 outside = inside;
    auto over = [](float inwards, float from, float to, float edge, float otherEdge) {
        return inwards > 0 ? std::min(edge - to, 0.f) : std::max(otherEdge - from, 0.f);
    };
    if (std::abs(way.x) > std::abs(way.y))
        outside.x = over(way.x, own.x, own.x + own.width, view.x, view.x + view.width);
    else
        outside.y = over(way.y, own.y, own.y + own.height, view.y, view.y + view.height);
    float step = isNew ? 1 : Time::UnscaledDelta() / k_secondsToLeave;
    m_shareOut = Clamp01(m_shareOut + (hasRoom ? -step : step));
    Vector3 place = *m_place + Vector3(inside + (outside - inside) * m_shareOut);
    if (!(place == moved->Position())) moved->SetPosition(place);
}
