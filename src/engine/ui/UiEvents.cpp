#include "engine/ui/UiEvents.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiTouchBox.h"
#include "engine/ui/UiWidget.h"

namespace {
constexpr float k_dragInches = 0.1f;
constexpr double k_longPress = 1;
constexpr float k_leastAlpha = 0.001f;
}  // namespace

// Functions for everybody

UiEvents& UiEvents::Get() {
    return Static<UiEvents>();
}

bool UiEvents::HasTouch(int id) {
    return std::ranges::any_of(Get().m_pointers, [&](const Pointer& pointer) { return pointer.id == id; });
}
int UiEvents::HeldTouches() {
    return int(
        std::ranges::count_if(Get().m_pointers, [](const Pointer& pointer) { return !pointer.isGone; }));
}
Ref<Node> UiEvents::PressedNode() {
    auto& pointers = Get().m_pointers;
    return pointers.empty() || !pointers.back().met ? nullptr : pointers.back().met->GetNode();
}
Ref<Node> UiEvents::HoveredNode() {
    return Get().m_under ? Get().m_under->GetNode() : nullptr;
}
Vector2 UiEvents::FingerIn(const Node& node) {
    Ref<Camera> camera = Get().CameraOf(node);
    if (!camera) return {};
    Vector2 pixels = Get().m_finger;
    Vector3 world = camera->ScreenToWorld({pixels.x, pixels.y, -camera->GetNode()->Position().z});
    return node.ToLocal({world.x, world.y, node.Position().z});
}
Rect UiEvents::InPixels(const Node& node, const Rect& rect) {
    Ref<Camera> camera = Get().CameraOf(node);
    if (!camera) return {};
    Vector2 low = camera->WorldToScreen(node.ToWorld({rect.x, rect.y}));
    Vector2 high = camera->WorldToScreen(node.ToWorld({rect.x + rect.width, rect.y + rect.height}));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
Ref<Node> UiEvents::LastHit() {
    return Get().m_lastHit;
}
Ref<Node> UiEvents::NodeAt(Vector2 pixels) {
    Ref<UiTouchBox> box = Get().Topmost(pixels);
    return box ? box->GetNode() : nullptr;
}
bool UiEvents::IsTouchScheme() {
    return Get().m_isTouchScheme;
}
uint32_t UiEvents::CameraMask() {
    uint32_t mask = 0;
    for (Ref<Component> each : Get().m_cameras)
        if (Ref<Camera> camera = each->GetComponent<Camera>()) mask |= camera->Mask();
    return mask;
}
bool UiEvents::HasButton(Ref<Node> node) {
    return node && node->GetComponentInParent<UiButton>();
}
void UiEvents::IgnoreAll(bool ignore) {
    Get().m_ignoresAll = ignore;
}
bool UiEvents::IgnoresAll() {
    return Get().m_ignoresAll;
}
void UiEvents::SetTouchable(bool isTouchable) {
    Get().m_isTouchable = isTouchable;
}
Ref<Component> UiEvents::Reporting() {
    return Get().m_reporting;
}
bool UiEvents::IsByFinger() {
    return Get().m_isByFinger;
}

UiEvents::Report::Report(Ref<Component> component) : m_before(Get().m_reporting), m_held(component.Get()) {
    Get().m_reporting = component;
}
UiEvents::Report::~Report() {
    Get().m_reporting = m_before;
}

// Following the finger

Ref<UiTouchBox> UiEvents::Find(const Camera& camera, Vector2 pixels) const {
    Vector2 world = camera.ScreenToWorld({pixels.x, pixels.y, -camera.GetNode()->Position().z});
    UiTouchBox* best = nullptr;
    int bestOrder = 0;
    for (UiTouchBox* box : m_boxes) {
        if (!camera.Sees(box->GetNode()->Layer()) || !box->Covers(world)) continue;
        Ref<UiPanel> panel = box->GetComponentInParent<UiPanel>();
        std::optional<Rect> clip = panel ? panel->ClipArea() : std::nullopt;
        if (clip && !clip->Contains(world)) continue;
        // Fingers pass through faded widgets.
        if (UiWidget::AlphaAt(box->GetNode()) < k_leastAlpha) continue;
        int order = box->Order();
        if (best && order < bestOrder) continue;
        best = box;
        bestOrder = order;
    }
    return best;
}

Ref<UiTouchBox> UiEvents::Topmost(Vector2 pixels) const {
    Ref<UiTouchBox> found;
    std::vector<Ref<Camera>> cameras;
    if (m_isTouchable)
        for (Ref<Component> each : m_cameras)
            if (Ref<Camera> camera = each->GetComponent<Camera>()) cameras.push_back(camera);
    std::ranges::stable_sort(cameras, [](auto& a, auto& b) { return a->Depth() > b->Depth(); });
    if (Ref<Camera> main = Camera::Main()) cameras.push_back(main);
    for (size_t i = 0; i < cameras.size() && !found; ++i) found = Find(*cameras[i], pixels);
    return found;
}

Ref<UiTouchBox> UiEvents::Find(Vector2 pixels) {
    Ref<UiTouchBox> found = Topmost(pixels);
    m_lastHit = found ? found->GetNode() : nullptr;
    return found;
}

template <class F>
void UiEvents::Tell(Ref<UiTouchBox> box, const char* what, F tell) {
    if (!box || (m_ignoresAll && !m_isLettingGo)) return;
    Shared<UiTouchBox> held(box.Get());  // keeps its memory if a handler destroys it
    Guarded(*box, what, [&] {
        for (Ref<IUiTouchable> listener : box->GetNode()->GetComponents<IUiTouchable>())
            if (listener && dynamic_cast<Component&>(*listener).IsEnabled()) tell.ToListener(*listener);
        if (box) tell.ToBox(*box);
    });
}

namespace {
/// The two forms of the same notification.
template <class L, class B>
struct Telling {
    L ToListener;
    B ToBox;
};
template <class L, class B>
Telling(L, B) -> Telling<L, B>;
}  // namespace

Ref<Camera> UiEvents::CameraOf(const Node& node) const {
    for (Ref<Component> each : m_cameras)
        if (Ref<Camera> own = each->GetComponent<Camera>(); own && own->Sees(node.Layer())) return own;
    return Camera::Main();
}

Vector2 UiEvents::ToUnits(const UiTouchBox& box, Vector2 pixels) const {
    Ref<Camera> camera = CameraOf(*box.GetNode());
    if (!camera) return {};
    float unitsPerPixel = 2 * camera->Size() / float(Screen::Height());
    Ref<Node> parent = box.GetNode()->Parent();
    float scale = parent ? parent->WorldScale().x : 1;
    return scale == 0 ? Vector2() : pixels * (unitsPerPixel / scale);
}

void UiEvents::Hover(Ref<UiTouchBox> box) {
    if (m_hovered == box) return;
    auto tell = [&](Ref<UiTouchBox> each, bool isOver) {
        Tell(each, "OnHover",
             Telling{[](IUiTouchable&) {},
                     [=](UiTouchBox& box) {
                         box.m_onHover.Invoke(isOver, &box);
                         box.Hovered.CallEach("a hover", isOver);
                     }});
    };
    tell(std::exchange(m_hovered, box), false);
    tell(m_hovered, true);
}

namespace {
/// The list that a drag there would scroll.
Ref<UiScrollView> ScrolledBy(const UiTouchBox& box) {
    for (Ref<IUiTouchable> listener : box.GetNode()->GetComponents<IUiTouchable>())
        if (listener->TakesDrags()) return nullptr;
    return box.GetComponentInParent<UiScrollView>();
}
}  // namespace

void UiEvents::Begin(int id, Vector2 pixels) {
    if (auto lost = std::ranges::find(m_pointers, id, &Pointer::id); lost != m_pointers.end()) {
        Pointer before = *lost;  // the system didn't report its end
        m_pointers.erase(lost);
        End(before, true);
    }
    UiIntent& intent = UiIntent::Get();
    Ref<UiTouchBox> met = m_under = Find(pixels);
    Ref<UiScrollView> scroll = met && !m_ignoresAll ? ScrolledBy(*met) : nullptr;
    bool isHeard = !m_ignoresAll && intent.IsMeant(pixels, met);
    if (scroll && scroll->IsGliding()) {
        isHeard = false;  // it only stops the list, even if it starts a double click
        intent.NoteClick(nullptr, pixels);
    }
    if (isHeard) UiInput::FocusAt(met ? met->GetNode() : nullptr);
    if (isHeard && !met) intent.NotePressOnBoard();
    if (!met) return;
    Pointer pointer{id, pixels, pixels, met};
    pointer.since = Time::SeenClock();
    if (isHeard) pointer.box = met;
    pointer.scroll = scroll;
    m_pointers.push_back(pointer);
    if (isHeard) Hover(met);
    if (pointer.scroll) pointer.scroll->Press(true);
    Tell(pointer.box, "OnPress",
         Telling{[](IUiTouchable& listener) { listener.OnUiPress(true); },
                 [](UiTouchBox& box) {
                     box.m_onPress.Invoke(true, &box);
                     box.Pressed.CallEach("a press", true);
                 }});
}

void UiEvents::Move(Pointer& pointer, Vector2 pixels) {
    Vector2 way = pixels - pointer.last;
    pointer.last = pixels;
    if (!pointer.isDragged) {
        if ((pixels - pointer.start).Length() <= k_dragInches * Screen::Dpi()) {
            if (pointer.isLong || Time::SeenClock() - pointer.since < k_longPress) return;
            pointer.isLong = true;
            return Tell(pointer.box, "OnLongPress",
                        Telling{[](IUiTouchable&) {},
                                [](UiTouchBox& box) { box.LongPressed.CallEach("a long press"); }});
        }
        pointer.isDragged = true;
        way = pixels - pointer.start;
        if (pointer.scroll && !m_ignoresAll) pointer.scroll->BeginDrag();
        Tell(pointer.box, "OnDragStart",
             Telling{[](IUiTouchable& listener) { listener.OnUiDragStart(); },
                     [](UiTouchBox& box) { box.DragStarted.CallEach("the start of a drag"); }});
    }
    UiIntent::Get().ExpectAll();
    if (!pointer.met || way == Vector2()) return;
    Vector2 units = ToUnits(*pointer.met, way);
    if (pointer.scroll && !m_ignoresAll) pointer.scroll->Drag(units);
    Tell(pointer.box, "OnDrag",
         Telling{[=](IUiTouchable& listener) { listener.OnUiDrag(units); },
                 [=](UiTouchBox& box) { box.Dragged.CallEach("a drag", units); }});
}

void UiEvents::End(Pointer& pointer, bool isCancelled) {
    Ref<UiTouchBox> box = pointer.box;
    if (pointer.isDragged)
        Tell(box, "OnDragEnd",
             Telling{[](IUiTouchable& listener) { listener.OnUiDragEnd(); },
                     [](UiTouchBox& box) { box.DragEnded.CallEach("the end of a drag"); }});
    if (pointer.scroll) pointer.scroll->Press(false);
    Tell(box, "OnPress",
         Telling{[](IUiTouchable& listener) { listener.OnUiPress(false); },
                 [](UiTouchBox& box) {
                     box.m_onPress.Invoke(false, &box);
                     box.Pressed.CallEach("a release", false);
                 }});
    // Only now is a button that moved under the press back in place.
    if (isCancelled || pointer.isDragged || !box || Find(pointer.last) != box) return;
    UiIntent::Get().NoteClick(box, pointer.last);
    Tell(box, "OnClick",
         Telling{[](IUiTouchable& listener) { listener.OnUiClick(); },
                 [](UiTouchBox& box) {
                     UiEvents::Report report(&box);
                     box.m_onClick.Invoke(true, &box);
                     box.Clicked.CallEach("a click");
                 }});
}

/// Components that were told of a press are told that it ended, and then hear nothing more of this finger.
void UiEvents::LetGoOfAll() {
    m_isLettingGo = true;
    for (size_t i = 0; i < m_pointers.size(); ++i) {
        Pointer held = m_pointers[i];
        m_pointers[i].box = nullptr;
        m_pointers[i].scroll = nullptr;
        End(held, true);
    }
    Hover(nullptr);
    m_isLettingGo = false;
}

void UiEvents::Update() {
    // Touches that ended in the last frame belonged to the interface until its end.
    std::erase_if(m_pointers, [](const Pointer& pointer) { return pointer.isGone; });
    if (m_ignoresAll) LetGoOfAll();
    ByFinger byFinger;
    auto follow = [&](int id, Vector2 position, TouchPhase phase) {
        m_finger = position;
        if (phase == TouchPhase::Began) return Begin(id, position);
        auto pointer = std::ranges::find(m_pointers, id, &Pointer::id);
        if (pointer == m_pointers.end()) return;
        // Handlers may begin or end touches, so work on a copy.
        Pointer own = *pointer;
        bool isOver = phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
        if (phase != TouchPhase::Cancelled) Move(own, position);
        if (isOver) End(own, phase == TouchPhase::Cancelled);
        own.isGone = isOver;
        pointer = std::ranges::find(m_pointers, id, &Pointer::id);
        if (pointer != m_pointers.end()) *pointer = own;
    };
    for (const Touch& touch : std::vector<Touch>(Input::Touches())) {
        m_isTouchScheme = true;
        follow(touch.id, touch.position, touch.phase);
    }
    Vector2 mouse = Input::MousePosition();
    bool isDown = Input::IsHeld("MainAction");
    Vector2 wheel{Input::Axis("MouseScrollSideways"), Input::Axis("MouseScrollWheel")};
    bool isTurned = wheel != Vector2();
    if (Input::WentDown("MainAction") || isTurned) m_isTouchScheme = false;
    if (Input::WentDown("MainAction")) {
        follow(k_mouse, mouse, TouchPhase::Began);
    } else if (Input::WentUp("MainAction")) {
        follow(k_mouse, mouse, Input::IsMouseLost() ? TouchPhase::Cancelled : TouchPhase::Ended);
    } else if (isDown) {
        follow(k_mouse, mouse, TouchPhase::Moved);
    }
    // Something was put over the whole game during a press, whose end will never be reported.
    auto isHeld = [&](const Pointer& pointer) {
        return pointer.isGone ||
               (pointer.id == k_mouse ? isDown
                                      : std::ranges::count(Input::Touches(), pointer.id, &::Touch::id) > 0);
    };
    for (const Pointer& pointer : std::vector(m_pointers))
        if (!isHeld(pointer)) follow(pointer.id, pointer.last, TouchPhase::Cancelled);
    if (!m_isTouchScheme) m_finger = mouse;
    m_under = m_isTouchScheme && Input::Touches().empty() ? nullptr : Find(m_finger);
    constexpr float k_notchesPerAxis = 10;
    if (isTurned && m_under && !m_ignoresAll)
        if (Ref<UiScrollView> view = m_under->GetComponentInParent<UiScrollView>()) {
            view->Turn(wheel * k_notchesPerAxis);
            UiIntent::Get().ExpectAll();
        }
    if (Input::WentUp("Back")) UiIntent::Get().ExpectAll();
    if (HeldTouches() == 0) Hover(m_isTouchScheme || m_ignoresAll ? nullptr : m_under);
}
