#include "engine/ui/UiTouchBox.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiWidget.h"

void UiTouchBox::OnSight(bool isInSight) {
    std::vector<UiTouchBox*>& all = UiEvents::Get().m_boxes;
    if (!isInSight) {
        if (std::erase(all, this)) m_leftSight = Time::FrameNumber();
        return;
    }
    all.push_back(this);
    // If it was only hidden between two pictures, it counts as having been there all along.
    if (m_leftSight != Time::FrameNumber()) UiIntent::Get().Renew(*this, true);
}

Rect UiTouchBox::LocalRect() const {
    Rect rect = m_rect;
    if (rect.width == 0 && rect.height == 0) {
        if (Ref<UiWidget> widget = GetComponent<UiWidget>())
            rect = widget->LocalRect();
        else if (Ref<UiPanel> panel = GetComponent<UiPanel>())
            rect = panel->Region();
    }
    Vector2 middle = rect.Center();
    return {middle.x - rect.width * m_scale / 2, middle.y - rect.height * m_scale / 2, rect.width * m_scale,
            rect.height * m_scale};
}

void UiTouchBox::FitToText() {
    m_rect = GetComponent<UiLabel>()->TextRect();
}

bool UiTouchBox::Covers(Vector2 world) const {
    // The finger counts at the node's own depth.
    Matrix matrix = GetNode()->WorldMatrix();
    Vector3 local = matrix.Inverse().Point({world.x, world.y, matrix.origin.z});
    return LocalRect().Contains(local);
}

int UiTouchBox::Order() const {
    if (Ref<UiWidget> own = GetComponent<UiWidget>()) return own->Queue();
    if (Ref<UiPanel> panel = GetComponent<UiPanel>()) return panel->Queue() - 1;
    int lowest = INT32_MAX;
    for (Ref<Renderer> renderer : GetComponentsInChildren<Renderer>())
        lowest = std::min(lowest, renderer->Queue());
    return lowest == INT32_MAX ? 0 : lowest;
}

void UiTouchBox::Describe(Fields<UiTouchBox>& fields) {
    fields.Add("rect", &UiTouchBox::m_rect).Add("scale", &UiTouchBox::m_scale);
    fields.Add("delay", &UiTouchBox::m_delay);
    fields.Add("onClick", &UiTouchBox::m_onClick).Add("onPress", &UiTouchBox::m_onPress);
    fields.Add("onHover", &UiTouchBox::m_onHover);
}

void UiEventCamera::OnEnable() {
    UiEvents::Get().m_cameras.push_back(this);
}
void UiEventCamera::OnDisable() {
    std::erase(UiEvents::Get().m_cameras, Ref<Component>(this));
}
