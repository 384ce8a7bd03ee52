#include "engine/ui/UiScrollBar.h"

#include <algorithm>

#include "engine/ui/UiEvents.h"

namespace {
constexpr float k_leastKnob = 100;

bool IsUpright(const Rect& track) {
    return track.height > track.width;
}
}  // namespace

void UiScrollBar::Set(float amount, float seen) {
    GetNode()->SetActive(seen < 1);
    m_amount = Clamp01(amount);
    if (!m_knob || seen >= 1) return;
    Rect track = GetComponent<UiWidget>()->LocalRect();
    float length = IsUpright(track) ? track.height : track.width;
    float knob = std::min(std::max(seen * length, k_leastKnob), length);
    m_free = length - knob;
    // A list begins at the top or at the left.
    float middle = knob / 2 + m_amount * m_free;
    Vector2 size = m_knob->Size(), place = track.Center();
    if (IsUpright(track)) {
        size.y = knob;
        place.y = track.y + track.height - middle;
    } else {
        size.x = knob;
        place.x = track.x + middle;
    }
    if (size != m_knob->Size()) m_knob->SetSize(size);
    if (Vector3 at(place); at != m_knob->GetNode()->LocalPosition()) m_knob->GetNode()->SetLocalPosition(at);
}

void UiScrollBar::Move(float amount) {
    m_amount = amount;
    Moved.CallEach("a scroll bar's way", Clamp01(amount));
}

void UiScrollBar::OnUiPress(bool isDown) {
    if (!isDown || !m_knob || m_free <= 0) return;
    Vector2 knob = m_knob->GetNode()->LocalPosition(), size = m_knob->Size();
    Vector2 way = UiEvents::FingerIn(*GetNode()) - knob;
    // A press beside the knob brings it there.
    bool isUpright = IsUpright(GetComponent<UiWidget>()->LocalRect());
    if (isUpright && std::abs(way.y) > size.y / 2) Move(m_amount - way.y / m_free);
    if (!isUpright && std::abs(way.x) > size.x / 2) Move(m_amount + way.x / m_free);
}

void UiScrollBar::OnUiDrag(Vector2 units) {
    if (m_free <= 0) return;
    bool isUpright = IsUpright(GetComponent<UiWidget>()->LocalRect());
    Move(m_amount + (isUpright ? -units.y : units.x) / m_free);
}

void UiScrollBar::Describe(Fields<UiScrollBar>& fields) {
    fields.Require("knob", &UiScrollBar::m_knob);
}
