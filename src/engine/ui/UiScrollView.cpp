#include "engine/ui/UiScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/ui/UiGrid.h"

void UiScrollView::Awake() {
    if (!m_content && GetNode()->ChildCount() > 0) m_content = GetNode()->Child(0);
    if (m_bar)
        m_bar->Changed.Add({this, [this](float value) {
                                if (!m_isFromBar) SetAmount(value, false);
                            }});
}

void UiScrollView::Start() {
    ResetPosition();
}

void UiScrollView::OnDisable() {
    m_isDragged = m_isPressed = m_isMoving = false;
    m_speed = 0;
}

float UiScrollView::Place() const {
    Vector3 place = m_content->LocalPosition();
    return m_isHorizontal ? place.x : place.y;
}

void UiScrollView::SetPlace(float place) {
    Vector3 next = m_content->LocalPosition();
    (m_isHorizontal ? next.x : next.y) = place;
    m_content->SetLocalPosition(next);
}

UiScrollView::Span UiScrollView::Places() {
    if (!m_isMeasured) m_box = UiBoundsOf(*m_content, *m_content).value_or(Rect());
    m_isMeasured = true;
    Ref<UiPanel> panel = Panel();
    Rect region = panel ? panel->Region() : m_box;
    if (m_isHorizontal) {
        float start = region.x - m_box.x, end = region.x + region.width - (m_box.x + m_box.width);
        return {start, std::min(start, end)};
    }
    float start = region.y + region.height - (m_box.y + m_box.height), end = region.y - m_box.y;
    return {start, std::max(start, end)};  // the end lies below: the content goes up
}

float UiScrollView::Amount() const {
    Span places = const_cast<UiScrollView*>(this)->Places();
    return places.start == places.end ? 0 : Clamp01((Place() - places.start) / (places.end - places.start));
}

void UiScrollView::ResetPosition() {
    if (!m_content) return;
    StopSpring();
    ContentChanged();
    SetPlace(Places().start);
    Show();
}

void UiScrollView::SetAmount(float share, bool moveBar) {
    if (!m_content) return;
    StopSpring();
    Span places = Places();
    SetPlace(Lerp(places.start, places.end, Clamp01(share)));
    if (moveBar) Show();
}

void UiScrollView::MoveBy(float units) {
    SetPlace(Place() + units);
    Show();
}

void UiScrollView::StopSpring() {
    UiSpring::Stop(m_content);
    m_speed = 0;
    m_isMoving = false;
}

void UiScrollView::Press(bool isDown) {
    if (isDown) StopSpring();
    m_isPressed = isDown;
    if (!isDown && m_isDragged) {
        m_isDragged = false;
        m_isMoving = true;
    }
}

void UiScrollView::BeginDrag() {
    m_isDragged = true;
    DragStarted.CallEach("the start of scrolling");
}

void UiScrollView::Drag(Vector2 units) {
    if (!m_content) return;
    float way = m_isHorizontal ? units.x : units.y;
    Span places = Places();
    float place = Place();
    // Beyond its ends the content follows half as far.
    if (place < std::min(places.start, places.end) || place > std::max(places.start, places.end)) way *= 0.5f;
    m_way += way;
    SetPlace(place + way);
    Show();
}

void UiScrollView::Update() {
    float delta = Time::UnscaledDelta();
    if (m_isPressed) {
        if (delta > 0) m_speed = Lerp(m_speed, m_way / delta, 0.35f);
        m_way = 0;
        return;
    }
    if (!m_isMoving || !m_content) return;
    Span places = Places();
    float least = std::min(places.start, places.end), most = std::max(places.start, places.end);
    float place = Place() + m_speed * delta;
    m_speed *= std::exp(-m_momentum * 0.5f * delta);
    if (place < least || place > most) {
        float target = Clamp(place, least, most);
        place = Lerp(place, target, 1 - std::exp(-13 * delta));
        m_speed *= std::exp(-20 * delta);
        if (std::abs(place - target) < 0.5f) place = target;
    }
    SetPlace(place);
    Show();
    if (std::abs(m_speed) < 10 && place >= least && place <= most) {
        m_isMoving = false;
        Stopped.CallEach("the end of scrolling");
    }
}

void UiScrollView::Show() {
    if (!m_bar) return;
    m_isFromBar = true;
    m_bar->SetValue(Amount());
    m_isFromBar = false;
}

void UiScrollView::Describe(Fields<UiScrollView>& fields) {
    fields.Add("content", &UiScrollView::m_content).Add("bar", &UiScrollView::m_bar);
    fields.Add("horizontal", &UiScrollView::m_isHorizontal).Add("momentum", &UiScrollView::m_momentum);
}

void UiCenterOnChild::Start() {
    if (Ref<UiScrollView> view = GetComponentInParent<UiScrollView>())
        view->Stopped.Add({this, &UiCenterOnChild::CenterOnNearest});
}

void UiCenterOnChild::CenterOnNearest() {
    Ref<UiScrollView> view = GetComponentInParent<UiScrollView>();
    if (!view || !view->Panel() || !IsOn()) return;
    Vector2 middle = view->Panel()->WorldBox().Center();
    Ref<Node> nearest;
    for (Ref<Node> child : GetNode()->Children())
        if (child->IsActiveSelf() && (!nearest || (child->Position() - Vector3(middle)).Length() <
                                                      (nearest->Position() - Vector3(middle)).Length()))
            nearest = child;
    if (nearest) CenterOn(nearest);
}

void UiCenterOnChild::CenterOn(Ref<Node> child, float strength) {
    Ref<UiScrollView> view = GetComponentInParent<UiScrollView>();
    if (!view || !view->Panel() || !child) return;
    view->StopSpring();
    m_centered = child;
    Ref<Node> content = view->Content();
    Vector3 way = view->GetNode()->ToLocal(view->Panel()->WorldBox().Center()) -
                  view->GetNode()->ToLocal(child->Position());
    Vector3 target = content->LocalPosition() + Vector3(way.x, way.y);
    UiSpring::Begin(content, target, strength,
                    {this, [this, child] { Finished.CallEach("a child in the middle", child); }});
}

void UiCenterOnChild::Describe(Fields<UiCenterOnChild>&) {}
