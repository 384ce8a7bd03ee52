#include "ui/Component_StaysInView.h"

#include <algorithm>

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
