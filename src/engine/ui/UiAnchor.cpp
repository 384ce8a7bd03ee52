#include "engine/ui/UiAnchor.h"

#include <cmath>
#include <utility>

#include "engine/core/Static.h"
#include "engine/core/World.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiWidget.h"

namespace {
struct Held {
    std::vector<UiAnchor*> anchors;
    std::vector<UiFollow*> followers;
};
Held& All() {
    return Static<Held>();
}

/// The rectangle that a target represents, in its own units.
Rect RectOf(const Node& target) {
    if (Ref<UiWidget> widget = target.GetComponent<UiWidget>()) return widget->LocalRect();
    if (Ref<UiPanel> panel = target.GetComponent<UiPanel>()) return panel->Region();
    if (target.GetComponent<UiRoot>()) return UiRoot::Area();
    return {};
}
/// What represents the screen for everything below a node.
Ref<Node> ScreenAbove(Ref<Node> node) {
    for (Ref<Node> above = node; above; above = above->Parent()) {
        Ref<UiPanel> panel = above->GetComponent<UiPanel>();
        if (above->GetComponent<UiRoot>() || (panel && panel->Clipping() == UiClipping::Constrain))
            return above;
    }
    return node;
}
}  // namespace

void UiAnchorEdge::Describe(Fields<UiAnchorEdge>& fields) {
    fields.Add<&UiAnchorEdge::target>().Add<&UiAnchorEdge::at>().Add<&UiAnchorEdge::offset>();
}

void UiAnchor::OnSight(bool isInSight) {
    isInSight ? All().anchors.push_back(this) : void(std::erase(All().anchors, this));
}

/// The two edges of one direction, in the parent's units; none if that edge is free.
struct UiAnchor::Line {
    std::optional<float> low, high;

    bool IsStretched() const { return low && high; }
    float Length(float own) const { return IsStretched() ? std::max(*high - *low, 0.f) : own; }
    /// Where something of that length starts. If it doesn't fill the space, it is centred.
    float Start(float length) const {
        if (IsStretched()) return (*low + *high - length) / 2;
        return low ? *low : *high - length;
    }
};

float UiAnchor::PlaceOf(const UiAnchorEdge& edge, bool isAcross) const {
    Ref<Node> parent = GetNode()->Parent(), target = edge.target;
    if (!target) target = ScreenAbove(parent);
    // The target must take its own place first.
    if (Ref<UiAnchor> other = target->GetComponent<UiAnchor>(); other && other != this) other->ApplyOnce();
    Rect rect = RectOf(*target);
    Vector3 corner(rect.x + rect.width * edge.at, rect.y + rect.height * edge.at);
    Vector3 local = target == parent ? corner : parent->ToLocal(target->ToWorld(corner));
    return (isAcross ? local.x : local.y) + float(edge.offset);
}

void UiAnchor::Apply() {
    for (UiAnchor* anchor : All().anchors) anchor->m_isDue = true;
    m_isDue = true;  // even while it is off
    ApplyOnce();
}

void UiAnchor::ApplyOnce() {
    if (std::exchange(m_isDue, false)) Place();
}

void UiAnchor::Place() {
    if (!GetNode()->Parent()) return;
    auto line = [&](const auto& low, const auto& high, bool isAcross) {
        Line line;
        if (low) line.low = PlaceOf(*low, isAcross);
        if (high) line.high = PlaceOf(*high, isAcross);
        return line;
    };
    Line across = line(left, right, true), upwards = line(bottom, top, false);
    Vector3 position = GetNode()->LocalPosition(), scale = GetNode()->LocalScale();
    if (scale.x == 0 || scale.y == 0) return;

    if (Ref<UiWidget> widget = GetComponent<UiWidget>()) {
        Vector2 size = widget->Size(), pivot = widget->Pivot();
        if (across.IsStretched() || upwards.IsStretched())
            widget->SetSize({across.Length(size.x * std::abs(scale.x)) / std::abs(scale.x),
                             upwards.Length(size.y * std::abs(scale.y)) / std::abs(scale.y)});
        Vector2 before = std::exchange(size, widget->Size());  // one side may depend on the other
        auto bar = size == before ? nullptr : GetComponent<UiProgressBar>();
        if (bar) bar->SetLength(size.x);  // also resizes its fill
        auto hold = [](const Line& line, float& at, float size, float scale, float pivot) {
            float length = size * std::abs(scale);
            if (line.low || line.high) at = line.Start(length) + length * (scale < 0 ? 1 - pivot : pivot);
        };
        hold(across, position.x, size.x, scale.x, pivot.x);
        hold(upwards, position.y, size.y, scale.y, pivot.y);
        if (across.low || across.high) position.x += shift.x;
        if (upwards.low || upwards.high) position.y += shift.y;
        // Otherwise everything below would count as moved in every frame.
        if (!(position == GetNode()->LocalPosition())) GetNode()->SetLocalPosition(position);
    } else if (Ref<UiPanel> panel = GetComponent<UiPanel>()) {
        Rect region = panel->Region();
        auto hold = [](const Line& line, float& start, float& length, float at, float scale) {
            if (!line.low && !line.high) return;
            length = line.Length(length * scale) / scale;
            start = (line.Start(length * scale) - at) / scale;
        };
        hold(across, region.x, region.width, position.x, scale.x);
        hold(upwards, region.y, region.height, position.y, scale.y);
        panel->SetRegion(region);
    }
}

void UiAnchor::ApplyAll() {
    std::vector<Ref<UiAnchor>> anchors(All().anchors.begin(), All().anchors.end());
    for (Ref<UiAnchor> anchor : anchors) anchor->m_isDue = true;
    for (Ref<UiAnchor> anchor : anchors)
        if (anchor) Guarded(*anchor, "Apply", [&] { anchor->ApplyOnce(); });
    for (UiFollow* follower : std::vector(All().followers))
        Guarded(*follower, "Apply", [&] { follower->Apply(); });
}

void UiAnchor::Describe(Fields<UiAnchor>& fields) {
    fields.Add<&UiAnchor::left>().Add<&UiAnchor::right>();
    fields.Add<&UiAnchor::bottom>().Add<&UiAnchor::top>();
}

void UiFollow::OnSight(bool isInSight) {
    isInSight ? All().followers.push_back(this) : void(std::erase(All().followers, this));
}
void UiFollow::Apply() {
    if (!target) return;
    Vector3 middle = target->ToWorld(Vector3(RectOf(*target).Center()));
    GetNode()->SetPosition({middle.x, middle.y, GetNode()->Position().z});
}
