#include "engine/ui/UiAnchor.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiWidget.h"

namespace {
struct Held {
    std::vector<UiAnchor*> anchors;
    std::vector<UiFollow*> followers;
};
Held& All() {
    return Static<Held>();
}

/// The rectangle that a target stands for, in its own units.
Rect RectOf(const Node& target) {
    if (Ref<UiWidget> widget = target.GetComponent<UiWidget>()) return widget->LocalRect();
    if (Ref<UiPanel> panel = target.GetComponent<UiPanel>()) return panel->Region();
    if (target.GetComponent<UiRoot>()) return UiRoot::Area();
    return {};
}
}  // namespace

void UiAnchorEdge::Describe(Fields<UiAnchorEdge>& fields) {
    fields.Add("target", &UiAnchorEdge::target)
        .Add("at", &UiAnchorEdge::at)
        .Add("offset", &UiAnchorEdge::offset);
}

void UiAnchor::OnEnable() {
    All().anchors.push_back(this);
}
void UiAnchor::OnDisable() {
    std::erase(All().anchors, this);
}

void UiAnchor::Apply() {
    Ref<UiWidget> widget = GetComponent<UiWidget>();
    Ref<Node> parent = GetNode()->Parent();
    if (!widget || !parent || m_lastFrame == Time::FrameNumber()) return;
    m_lastFrame = Time::FrameNumber();

    /// Where the edge is to lie, in the parent's units; the target takes its own place first.
    auto place = [&](const UiAnchorEdge& edge, bool isAcross) {
        Ref<Node> target = edge.target;
        if (!target) {
            Ref<UiRoot> root = GetComponentInParent<UiRoot>();
            target = root ? root->GetNode() : parent;
        }
        if (Ref<UiAnchor> other = target->GetComponent<UiAnchor>(); other && other != this && other->IsOn())
            other->Apply();
        Rect rect = RectOf(*target);
        Vector3 corner(rect.x + rect.width * edge.at, rect.y + rect.height * edge.at);
        Vector3 local = parent->ToLocal(target->ToWorld(corner));
        return (isAcross ? local.x : local.y) + float(edge.offset);
    };
    Vector3 position = GetNode()->LocalPosition(), scale = GetNode()->LocalScale();
    Vector2 size = widget->Size();
    auto hold = [&](const auto& low, const auto& high, bool isAcross, float& at, float& length, float factor,
                    float pivot) {
        if (!low && !high) return;
        float from = low ? place(*low, isAcross) : place(*high, isAcross) - length * factor;
        if (low && high && factor != 0) length = std::max(place(*high, isAcross) - from, 0.f) / factor;
        at = from + length * factor * pivot;
    };
    hold(left, right, true, position.x, size.x, scale.x, widget->Pivot().x);
    hold(bottom, top, false, position.y, size.y, scale.y, widget->Pivot().y);
    if ((left && right) || (bottom && top)) widget->SetSize(size);
    GetNode()->SetLocalPosition(position);
}

void UiAnchor::ApplyAll() {
    for (UiAnchor* anchor : std::vector(All().anchors)) {
        anchor->m_lastFrame = -1;  // also when it was applied earlier in this frame
    }
    for (UiAnchor* anchor : std::vector(All().anchors)) Guarded(*anchor, "Apply", [&] { anchor->Apply(); });
    for (UiFollow* follower : std::vector(All().followers))
        Guarded(*follower, "Apply", [&] { follower->Apply(); });
}

void UiAnchor::Describe(Fields<UiAnchor>& fields) {
    fields.Add("left", &UiAnchor::left).Add("right", &UiAnchor::right);
    fields.Add("bottom", &UiAnchor::bottom).Add("top", &UiAnchor::top);
}

void UiFollow::OnEnable() {
    All().followers.push_back(this);
}
void UiFollow::OnDisable() {
    std::erase(All().followers, this);
}
void UiFollow::Apply() {
    if (!target) return;
    Vector3 middle = target->ToWorld(Vector3(RectOf(*target).Center()));
    GetNode()->SetPosition({middle.x, middle.y, GetNode()->Position().z});
}
