#include "fx/RoomOverBoard.h"

#include <algorithm>
#include <utility>

#include "board/grid/Board.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"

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
    std::vector<std::pair<Ref<Node>, Vector2>> ways;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object->GetProgressBar() && object->State() == MatchStateID::SwoopingToCell &&
            object->m_targetMetaCell)
            ways.emplace_back(object->GetProgressBar()->ProgressBar,
                              object->m_targetMetaCell.Center - object->Position2D());
    for (const Ref<Node>& panel : panels->Children()) {
        if (panel == except) continue;
        auto moving = std::ranges::find(ways, panel, &std::pair<Ref<Node>, Vector2>::first);
        Vector2 way = moving == ways.end() ? Vector2() : moving->second;
        for (const Bounds& part : PartsOf(panel)) {
            Rect place = FlatBoxOf(part);
            places.push_back({place.x + way.x, place.y + way.y, place.width, place.height});
        }
    }
    return places;
}

Rect RoomOverBoard::Beyond(std::vector<Rect> taken, Rect box, bool isUpwards) {
    std::ranges::sort(taken, {}, [=](const Rect& place) {
        return isUpwards ? place.y : -place.y - place.height;  // the nearest first
    });
    for (const Rect& other : taken)
        if (Meet(box, other)) box.y = isUpwards ? other.y + other.height : other.y - box.height;
    return box;
}
