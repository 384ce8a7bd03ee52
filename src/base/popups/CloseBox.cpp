#include "popups/CloseBox.h"

#include <algorithm>
#include <vector>

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"

namespace {
struct Open {
    std::vector<Ref<CloseBox>> boxes;
    double keyTakenAt = -1;  // by `Time::SeenClock`
};
}  // namespace

void CloseBox::OnEnable() {
    Static<Open>().boxes.push_back(this);
}
void CloseBox::OnDisable() {
    std::erase(Static<Open>().boxes, Ref<CloseBox>(this));
}

bool CloseBox::IsAnyOpenBeside(const Ref<Node>& window) {
    return std::ranges::any_of(Static<Open>().boxes,
                               [&](const Ref<CloseBox>& box) { return !box->GetNode()->IsBelow(window); });
}

void CloseBox::HearBackKey() {
    for (const Ref<CloseBox>& box : Static<Open>().boxes) {
        const Node& node = *box->GetNode();
        Rect place = UiEvents::InPixels(node, node.GetComponent<UiWidget>()->LocalRect());
        Ref<Node> met = UiEvents::NodeAt(place.Center());
        if (!met || !met->IsBelow(box->GetNode())) continue;
        Static<Open>().keyTakenAt = Time::SeenClock();
        if (UiIntent::IsMeant(place.Center())) box->GetComponent<UiButton>()->Click();
        return;
    }
}
bool CloseBox::HasTakenBackKey(double seconds) {
    double takenAt = Static<Open>().keyTakenAt;
    return takenAt >= 0 && Time::SeenClock() - takenAt <= seconds;
}
