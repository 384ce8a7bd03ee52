#include "engine/ui/UiAfterimage.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Stage.h"
#include "engine/ui/UiAnchor.h"

namespace {
bool StaysAtScreen(const Node& node, const Ref<Node>& view) {
    for (const Node* each = &node; each && each != view.Get(); each = each->Parent().Get())
        if (Ref<UiAnchor> anchor = each->GetComponent<UiAnchor>())
            if ((anchor->top && !anchor->top->target) || (anchor->bottom && !anchor->bottom->target))
                return true;
    return false;
}
}  // namespace

void UiAfterimage::Leave(Ref<Node> view, Motion motion) {
    constexpr int k_depths = 9;  // figures stand behind their page
    if (!view || !view->IsActiveInTree() || !view->Parent()) return;
    Ref<UiWidget> widget = view->GetComponentInChildren<UiWidget>();
    if (widget && !widget->WasDrawn()) return;
    for (const Ref<Camera>& camera : Camera::All()) {
        if (!camera->Sees(view->Layer())) continue;
        Ref<Node> node = Node::Create("Afterimage", view->Parent());
        node->SetLayer(view->Layer());
        Ref<UiAfterimage> image = node->AddComponent<UiAfterimage>();
        image->SetSize({});  // so that lists that measure their contents ignore it
        image->SetDepth((widget ? widget->Depth() : 0) + (motion.isInFront ? k_depths : -k_depths));
        image->m_motion = motion;
        image->m_middle = view->Position();
        auto draw = [&](Recording& picture, bool isStaying) {
            Stage::Get().Draw(picture, *camera, [&](const Node& each) {
                return each.IsBelow(view) && StaysAtScreen(each, view) == isStaying;
            });
        };
        draw(image->m_staying, true);
        return draw(image->m_picture, false);
    }
}

void UiAfterimage::Update() {
    // Closing may take long, with what is behind it coming up, and must not swallow the whole motion.
    m_share += std::min(Time::UnscaledDelta(), 0.05f) / m_motion.seconds;
    if (m_share >= 1) Destroy(GetNode());
}

/// What it was on has been removed.
void UiAfterimage::OnDisable() {
    UiWidget::OnDisable();
    Destroy(GetNode());
}

void UiAfterimage::Draw(Painter& painter) {
    Recording::Change change;
    Vector3 middle = m_middle;
    change.turn = Matrix::From({}, Quaternion::FromAngles({0, 0, m_motion.degrees * m_share}), {1, 1, 1});
    change.turn.origin = middle - change.turn.Direction(middle);
    change.way = GetNode()->Parent()->WorldMatrix().Direction({0, -m_motion.fall * m_share});
    if (m_motion.isFading) change.alpha = std::max(1 - m_share, 0.f);
    m_staying.Replay(painter, {.alpha = change.alpha});
    m_picture.Replay(painter, change);
}

Bounds UiAfterimage::LocalBounds() const {
    constexpr Rect everywhere{-5000, -5000, 10000, 10000};
    return FlatBox(everywhere);
}
