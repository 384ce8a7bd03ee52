#include "fx/RoomOverBoard.h"

#include <algorithm>
#include <cmath>

#include "board/grid/Board.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiSprite.h"
#include "objects/behaviours/Component_ProgressMeter.h"

namespace {
std::vector<Bounds> PartsOf(const Ref<Node>& panel) {
    std::vector<Bounds> parts;
    for (const Ref<UiWidget>& part : panel->GetComponentsInChildren<UiWidget>())
        if (part.As<UiSprite>() || part.As<UiLabel>()) parts.push_back(part->WorldBounds());
    return parts;
}
bool Meet(const Rect& a, const Rect& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}
}  // namespace

RoomOverBoard::Frame RoomOverBoard::WithWhatRuns(Frame frame, const Camera& camera, float x) {
    constexpr float k_row = 115, k_rowEnd = 560;
    Rect view = camera.View();
    float fromMiddle = std::abs(x - view.Center().x) * UiRoot::Height() / view.height;
    frame.top += k_row * Clamp01((k_rowEnd - fromMiddle) / k_row);
    return frame;
}

Rect RoomOverBoard::ViewWithin(const Camera& camera, const Frame& frame) {
    Rect view = camera.View();
    float unit = view.height / UiRoot::Height();
    return {view.x + frame.left * unit, view.y + frame.bottom * unit,
            view.width - (frame.left + frame.right) * unit, view.height - (frame.top + frame.bottom) * unit};
}

Vector2 RoomOverBoard::WayInto(const Rect& box, const Rect& room) {
    auto way = [](float from, float length, float low, float whole) {
        return std::max(low - from, std::min(0.f, low + whole - from - length));
    };
    return {way(box.x, box.width, room.x, room.width), way(box.y, box.height, room.y, room.height)};
}

Rect RoomOverBoard::FlatBoxOf(const Bounds& box) {
    Vector3 size = box.Size();
    return {box.min.x, box.min.y, size.x, size.y};
}

Rect RoomOverBoard::PlaceOf(const Ref<Node>& panel) {
    std::vector<Bounds> parts = PartsOf(panel);
    if (parts.empty()) return {};
    for (const Bounds& part : parts) parts[0].Include(part);
    return FlatBoxOf(parts[0]);
}

std::vector<Rect> RoomOverBoard::TakenByPanels(const Ref<Node>& except) {
    std::vector<Rect> places;
    Ref<Node> panels = Board::InWorldUIRoot(false);
    if (!panels) return places;
    const auto& meters = Component_ProgressMeter::All();
    for (const Ref<Node>& panel : panels->Children()) {
        if (panel == except) continue;
        auto meter =
            std::ranges::find_if(meters, [&](const auto& each) { return each->ProgressBar == panel; });
        Vector2 way = meter == meters.end() ? Vector2() : (*meter)->WayToCell();
        for (const Bounds& part : PartsOf(panel)) {
            Rect place = FlatBoxOf(part);
            places.push_back({place.x + way.x, place.y + way.y, place.width, place.height});
        }
    }
    return places;
}

Rect RoomOverBoard::Beyond(std::vector<Rect> taken, Rect box, bool isUpwards) {
    std::ranges::sort(taken, {}, [=](const Rect& place) {
        return isUpwards ? place.y : -place.y - place.height;  // nearest first
    });
    for (const Rect& other : taken)
        if (Meet(box, other)) box.y = isUpwards ? other.y + other.height : other.y - box.height;
    return box;
}
