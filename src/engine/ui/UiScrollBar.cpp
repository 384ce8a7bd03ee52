#include "engine/ui/UiScrollBar.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/UiEvents.h"

namespace {
constexpr float k_leastKnob = 100;
}  // namespace

bool UiScrollBar::IsUpright() const {
    Rect track = GetComponent<UiWidget>()->LocalRect();
    return track.height > track.width;
}

void UiScrollBar::Set(float amount, float seen) {
    GetNode()->SetActive(seen < 1);
    m_amount = Clamp01(amount);
    if (!m_knob || seen >= 1) return;
    Rect track = GetComponent<UiWidget>()->LocalRect();
    float length = IsUpright() ? track.height : track.width;
    float knob = std::min(std::max(seen * length, k_leastKnob), length);
    m_free = length - knob;
    // Lists start at the top or at the left.
    float middle = knob / 2 + m_amount * m_free;
    Vector2 size = m_knob->Size(), place = track.Center();
    if (IsUpright()) {
        size.y = knob;
        place.y = track.y + track.height - middle;
    } else {
        size.x = knob;
        place.x = track.x + middle;
    }
    if (size != m_knob->Size()) m_knob->SetSize(size);
    if (Vector3 at(place); at != m_knob->GetNode()->LocalPosition()) m_knob->GetNode()->SetLocalPosition(at);
}

void UiScrollBar::OnUiPress(bool isDown) {
    if (!isDown || !m_knob || m_free <= 0) return;
    m_dragged = m_amount;
    Vector2 way = UiEvents::FingerIn(*GetNode()) - Vector2(m_knob->GetNode()->LocalPosition());
    Rect knob = m_knob->LocalRect();
    // A press next to the knob moves it there.
    if (IsUpright() ? std::abs(way.y) > knob.height / 2 : std::abs(way.x) > knob.width / 2) OnUiDrag(way);
}

void UiScrollBar::OnUiDrag(Vector2 units) {
    if (m_free <= 0) return;
    m_dragged += (IsUpright() ? -units.y : units.x) / m_free;
    Moved.CallEach("a scroll bar's way", Clamp01(m_dragged));
}

void UiScrollBar::Describe(Fields<UiScrollBar>& fields) {
    fields.Require("knob", &UiScrollBar::m_knob);
}
