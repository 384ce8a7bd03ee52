#include "engine/ui/UiScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiScrollBar.h"

void UiScrollView::Awake() {
    if (!m_content && GetNode()->ChildCount() > 0) m_content = GetNode()->Child(0);
    if (m_bar) m_bar->Moved.Add({this, &UiScrollView::SetAmount});
}

void UiScrollView::OnDisable() {
    m_isDragged = m_isPressed = m_isMoving = false;
    m_speed = 0;
    // Otherwise nothing would bring them back into sight.
    if (GetNode()->IsActiveInTree())
        for (Ref<UiGrid> grid : m_grids)
            if (grid)
                for (Ref<Node> cell : grid->GetNode()->Children()) cell->SetInSight(true);
}

float UiScrollView::Place() const {
    Vector3 place = m_content->LocalPosition();
    return m_isHorizontal ? place.x : place.y;
}

void UiScrollView::SetPlace(float place) {
    Vector3 next = m_content->LocalPosition();
    (m_isHorizontal ? next.x : next.y) = place;
    m_content->SetLocalPosition(next);
    m_isAtStart = false;
}

UiScrollView::Span UiScrollView::Places() {
    if (!m_isMeasured) m_box = UiBoundsOf(*m_content, *m_content).value_or(Rect());
    m_isMeasured = true;
    Ref<UiPanel> panel = Panel();
    Rect region = panel ? panel->Region() : m_box;
    float room = m_isHorizontal ? region.width : region.height;
    float length = (m_isHorizontal ? m_box.width : m_box.height) + 2 * m_margin;
    // Content that fits stays at the start, or in the middle.
    float way = std::max(length - room, 0.f), free = m_isCentered ? std::max(room - length, 0.f) / 2 : 0;
    if (m_isHorizontal) {
        float start = region.x - m_box.x + m_margin + free;
        return {start, start - way};
    }
    float start = region.y + region.height - (m_box.y + m_box.height) - m_margin - free;
    return {start, start + way};  // the end is below, so the content moves up
}

float UiScrollView::Amount() const {
    Span places = const_cast<UiScrollView*>(this)->Places();
    return places.start == places.end ? 0 : Clamp01((Place() - places.start) / (places.end - places.start));
}

void UiScrollView::ResetPosition() {
    if (!m_content) return;
    ContentChanged();
    StopSpring();
    SetPlace(Places().start);
    m_isAtStart = true;
    Show();
}

void UiScrollView::SetAmount(float share) {
    if (!m_content) return;
    StopSpring();
    Span places = Places();
    SetPlace(Lerp(places.start, places.end, Clamp01(share)));
    Show();
}

void UiScrollView::ContentChanged() {
    m_isMeasured = m_knowsGrids = false;
    if (m_isAtStart || m_isPressed) return;
    // If the content has shrunk, glide back to it. Other code may decide where to, as after a drag.
    if (DragEnded.IsEmpty())
        m_isMoving = true;
    else
        DragEnded.CallEach("a change of what scrolls", 0.f);
}

void UiScrollView::MoveBy(float units) {
    SetPlace(Place() + units);
    Show();
}

void UiScrollView::Turn(Vector2 notches) {
    constexpr float k_step = 150;
    float way = m_isHorizontal ? notches.y - notches.x : -notches.y;
    if (!m_content || way == 0) return;
    MoveBy(way * k_step);
    SetAmount(Amount());  // clamps it to the ends
}

float UiScrollView::WayToMiddle(const Node& node) const {
    Ref<UiPanel> panel = Panel();
    if (!panel) return 0;
    Vector3 way = GetNode()->ToLocal(panel->WorldBox().Center()) - GetNode()->ToLocal(node.Position());
    return m_isHorizontal ? way.x : way.y;
}

void UiScrollView::CenterOn(const Node& node, float strength, Callback<void()> onFinished) {
    StopSpring();
    m_isAtStart = false;
    Vector3 target = m_content->LocalPosition();
    (m_isHorizontal ? target.x : target.y) += WayToMiddle(node);
    UiSpring::Begin(m_content, target, strength, std::move(onFinished));
}

void UiScrollView::StopSpring() {
    UiSpring::Stop(m_content);
    m_speed = m_way = 0;
    m_isMoving = false;
}

void UiScrollView::Press(bool isDown) {
    if (isDown) {
        StopSpring();
        m_isMeasured = false;  // texts may have grown
    }
    m_isPressed = isDown;
    if (isDown) return;
    m_isDragged = false;
    if (m_isAtStart) return;
    m_isMoving = true;  // even without a drag, the press may have stopped it beyond its end
    DragEnded.CallEach("the end of a press", m_speed / EndingRate());
}

bool UiScrollView::IsGliding() const {
    constexpr float k_unitsPerSecond = 200;
    return std::abs(m_speed) > k_unitsPerSecond;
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
    // Beyond its ends, the content only moves half as far.
    if (place < std::min(places.start, places.end) || place > std::max(places.start, places.end)) way *= 0.5f;
    m_way += way;
    SetPlace(place + way);
    Show();
}

void UiScrollView::Update() {
    float delta = Time::UnscaledDelta();
    if (m_isPressed) {
        constexpr float k_newness = 26;  // per second
        if (delta > 0) m_speed = Lerp(m_speed, m_way / delta, 1 - std::exp(-k_newness * delta));
        m_way = 0;
        return;
    }
    if (!m_isMoving || !m_content) return;
    Span places = Places();
    float least = std::min(places.start, places.end), most = std::max(places.start, places.end);
    // The same distance at any frame rate. While the game hangs, the player can't see it move.
    delta = Time::SeenDelta();
    float kept = std::exp(-EndingRate() * delta);
    float place = Place() + m_speed * (1 - kept) / EndingRate();
    m_speed *= kept;
    if (place < least || place > most) {
        float target = Clamp(place, least, most);
        place = Lerp(place, target, 1 - std::exp(-13 * delta));
        m_speed *= std::exp(-20 * delta);
        if (std::abs(place - target) < 0.5f) place = target;
    }
    SetPlace(place);
    Show();
    if (std::abs(m_speed) < 10 && place >= least && place <= most) m_isMoving = false;
}

void UiScrollView::LateUpdate() {
    if (!m_content) return;
    if (m_isAtStart && !m_isMeasured) ResetPosition();
    Show();  // the length of the bar may have changed
    HideFarCells();
}

void UiScrollView::HideFarCells() {
    if (!m_knowsGrids) {
        m_grids.clear();
        for (Ref<UiGrid> grid : m_content->GetComponentsInChildren<UiGrid>(true)) m_grids.push_back(grid);
        m_knowsGrids = true;
    }
    Ref<UiPanel> panel = Panel();
    if (!panel) return;
    for (Ref<UiGrid> grid : m_grids) {
        if (!grid) continue;
        const Node& node = *grid->GetNode();
        float cell = m_isHorizontal ? grid->CellSize().x : grid->CellSize().y;
        Bounds area = node.WorldMatrix().Inverse().Box(panel->WorldBox());
        // A cell may extend into its neighbours.
        float from = (m_isHorizontal ? area.min.x : area.min.y) - 1.5f * cell;
        float to = (m_isHorizontal ? area.max.x : area.max.y) + 1.5f * cell;
        bool hides = panel->Clipping() == UiClipping::Clip && cell > 0;
        for (int i = 0, count = node.ChildCount(); i < count; ++i) {
            Node& child = *node.Child(i);
            float at = m_isHorizontal ? child.LocalPosition().x : child.LocalPosition().y;
            child.SetInSight(!hides || (at >= from && at <= to));
        }
    }
}

void UiScrollView::Show() {
    if (!m_bar) return;
    float amount = Amount();  // this also measures the content
    Rect region = Panel() ? Panel()->Region() : m_box;
    float seen = m_isHorizontal ? region.width / m_box.width : region.height / m_box.height;
    m_bar->Set(amount, m_box.width > 0 && m_box.height > 0 ? seen : 1);
}

void UiScrollView::Describe(Fields<UiScrollView>& fields) {
    fields.Add("content", &UiScrollView::m_content).Add("bar", &UiScrollView::m_bar);
    fields.Add("margin", &UiScrollView::m_margin).Add("centered", &UiScrollView::m_isCentered);
    fields.Add("horizontal", &UiScrollView::m_isHorizontal).Add("momentum", &UiScrollView::m_momentum);
}

void UiCenterOnChild::Start() {
    if (Ref<UiScrollView> view = GetComponentInParent<UiScrollView>())
        view->DragEnded.Add({this, &UiCenterOnChild::CenterOnNearest});
}

void UiCenterOnChild::CenterOnNearest(float momentumWay) {
    Ref<UiScrollView> view = GetComponentInParent<UiScrollView>();
    if (!view || !IsOn()) return;
    Ref<Node> nearest;
    float least = 0;
    for (Ref<Node> child : GetNode()->Children()) {
        if (!child->IsActiveSelf()) continue;
        float way = std::abs(view->WayToMiddle(*child) - momentumWay);
        if (nearest && way >= least) continue;
        nearest = child;
        least = way;
    }
    if (nearest) CenterOn(nearest);
}

void UiCenterOnChild::CenterOn(Ref<Node> child, std::optional<float> strength) {
    Ref<UiScrollView> view = GetComponentInParent<UiScrollView>();
    if (!view || !child) return;
    m_centered = child;
    view->CenterOn(*child, strength.value_or(m_strength),
                   {this, [this, child] { Finished.CallEach("a child in the middle", child); }});
}

void UiCenterOnChild::Describe(Fields<UiCenterOnChild>& fields) {
    fields.Add("strength", &UiCenterOnChild::m_strength);
}
