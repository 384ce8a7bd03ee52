#include "engine/ui/UiProgressBar.h"

#include <cmath>

#include "engine/core/Time.h"
#include "engine/ui/UiEvents.h"

void UiProgressBar::Awake() {
    SetValue(m_value, false);
}
void UiProgressBar::OnEnable() {
    m_appeared = Time::FrameNumber();
    m_motion.Stop();
    m_shown = m_value;
    Show();
}

void UiProgressBar::ApproachValue() {
    constexpr int k_framesToAppear = 3;     // by then the bar has its first value
    constexpr float k_leastChange = 0.02f;  // so small that time passes without visible steps
    m_motion.Stop();
    bool isSeen = GetNode()->IsActiveInTree() && Time::FrameNumber() - m_appeared >= k_framesToAppear;
    if (m_seconds > 0 && isSeen && std::abs(m_value - m_shown) >= k_leastChange) {
        m_motion = Tweens::Start(ValueTween{.from = m_shown,
                                            .to = m_value,
                                            .seconds = m_seconds,
                                            .onStep = {this,
                                                       [this](float share) {
                                                           m_shown = share;
                                                           Show();
                                                       }},
                                            .ease = Ease::OutQuad});
    } else {
        m_shown = m_value;
        Show();
    }
}

void UiProgressBar::SetValue(float value, bool tell) {
    value = Clamp01(value);
    if (m_steps > 1) value = std::round(value * float(m_steps - 1)) / float(m_steps - 1);
    if (value == m_value) return;
    m_value = value;
    ApproachValue();
    if (!tell) return;
    UiEvents::Report report(this);
    m_onChange.Invoke(value > 0, this);
    Changed.CallEach("a bar's change", value);
}

Vector2 UiProgressBar::FullSize() {
    if (!m_fullSize) m_fullSize = m_fill->Size();
    Ref<UiWidget> track = GetComponent<UiWidget>();
    if (!track) return *m_fullSize;
    return m_isVertical ? Vector2(m_fullSize->x, track->Size().y) : Vector2(track->Size().x, m_fullSize->y);
}

void UiProgressBar::SetLength(float length, float thickness) {
    auto track = GetComponent<UiWidget>();
    if (!track || !m_fill) return;
    Vector2 fill = FullSize();
    if (thickness > 0) m_fullSize = {fill.x, thickness};
    track->SetSize({length, thickness > 0 ? thickness : track->Size().y});
    Show();
}

void UiProgressBar::Show() {
    if (!m_fill) return;
    Vector2 size = FullSize();
    float &length = m_isVertical ? size.y : size.x, &thickness = m_isVertical ? size.x : size.y;
    length *= m_shown;
    // A fill shorter than its round ends would stick out of the track's: moves it in, and makes it lower.
    constexpr float k_ends = 1.2f, k_margin = 0.18f;  // of its thickness
    float missing = std::max(1 - length / std::max(k_ends * thickness, 1.f), 0.f);
    Vector2 pivot = m_fill->Pivot();
    (m_isVertical ? pivot.y : pivot.x) = -k_margin * thickness * missing / std::max(length, 1.f);
    m_fill->SetPivot(pivot);
    thickness *= std::sqrt(1 - missing * missing);
    m_fill->SetSize(size);
    m_fill->SetEnabled(m_shown > 0);
    if (auto track = GetComponent<UiWidget>()) {
        Vector3 start = m_fill->GetNode()->LocalPosition();
        (m_isVertical ? start.y : start.x) = m_isVertical ? track->LocalRect().y : track->LocalRect().x;
        m_fill->GetNode()->SetLocalPosition(start);
    }
}

void UiProgressBar::Describe(Fields<UiProgressBar>& fields) {
    fields.Add("value", &UiProgressBar::m_value).Add("steps", &UiProgressBar::m_steps);
    fields.Add("seconds", &UiProgressBar::m_seconds);
    fields.Add("vertical", &UiProgressBar::m_isVertical).Add("fill", &UiProgressBar::m_fill);
    fields.Add("onChange", &UiProgressBar::m_onChange);
}

void UiSlider::Show() {
    UiProgressBar::Show();
    if (!m_knob || !Fill()) return;
    Vector3 start = Fill()->GetNode()->LocalPosition(), place = m_knob->LocalPosition();
    if (IsVertical())
        place.y = start.y + FullSize().y * Value();
    else
        place.x = start.x + FullSize().x * Value();
    m_knob->SetLocalPosition(place);
}

void UiSlider::OnUiPress(bool isDown) {
    if (!isDown || !Fill()) return;
    // The bar moves to the finger.
    Vector2 finger = UiEvents::FingerIn(*GetNode()) - Vector2(Fill()->GetNode()->LocalPosition());
    m_dragged = IsVertical() ? finger.y / FullSize().y : finger.x / FullSize().x;
    SetValue(m_dragged);
}

void UiSlider::OnUiDrag(Vector2 units) {
    m_dragged += IsVertical() ? units.y / FullSize().y : units.x / FullSize().x;
    SetValue(m_dragged);
}

void UiSlider::Describe(Fields<UiSlider>& fields) {
    fields.Add("knob", &UiSlider::m_knob).Inherit<UiProgressBar>();
}
