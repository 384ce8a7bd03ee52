#include "engine/ui/UiWidget.h"

#include <algorithm>

#include "engine/core/Static.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Stage.h"
#include "engine/ui/UiPanel.h"

namespace {
constexpr int k_firstQueue = 4000;  // above the board, whose sprites use the default
constexpr int k_queuesEach = 3;     // one for the widget itself, one behind and one in front of it
}  // namespace

UiWidget::UiWidget() : m_age(Stage::NextAge()) {
    SetMask(MaskInteraction::Inside);
}

void UiWidget::OnSight(bool isInSight) {
    Renderer::OnSight(isInSight);
    isInSight ? UiOrder::Get().Add(*this) : UiOrder::Get().Remove(*this);
}

void UiWidget::SetSize(Vector2 size) {
    if (m_aspect == UiAspect::ByWidth && m_ratio > 0) size.y = size.x / m_ratio;
    if (m_aspect == UiAspect::ByHeight) size.x = size.y * m_ratio;
    m_size = size;
}

Rect UiWidget::LocalRect() const {
    Vector2 size = Size();
    return {-m_pivot.x * size.x, -m_pivot.y * size.y, size.x, size.y};
}

void UiWidget::SetAspect(UiAspect aspect, float ratio) {
    m_aspect = aspect;
    m_ratio = ratio > 0 ? ratio : m_size.y > 0 ? m_size.x / m_size.y : 1;
    SetSize(m_size);
}

float UiWidget::FinalAlpha() const {
    return m_color.a * AlphaAt(GetNode()->Parent());
}

float UiWidget::AlphaAt(Ref<Node> node) {
    float alpha = 1;
    for (; node; node = node->Parent()) {
        if (Ref<UiWidget> widget = node->GetComponent<UiWidget>()) alpha *= widget->m_color.a;
        if (Ref<UiPanel> panel = node->GetComponent<UiPanel>()) alpha *= panel->Alpha();
    }
    return alpha;
}

Tint UiWidget::FinalTint() const {
    Tint tint = TintOf(m_flat.value_or(m_color).WithAlpha(FinalAlpha()));
    if (m_isGrey) tint.saturation = 0;
    tint.isFlat = bool(m_flat);
    return tint;
}

Ref<UiPanel> UiWidget::Panel() const {
    // A node that gets another parent also counts as moved.
    uint64_t version = uint64_t(UiOrder::Get().m_panelVersion) << 32 | GetNode()->TransformVersion();
    if (m_panelVersion != version) {
        m_panelVersion = version;
        m_panel = GetComponentInParent<UiPanel>();
    }
    return m_panel;
}

void UiWidget::Describe(Fields<UiWidget>& fields) {
    fields.Add("size", &UiWidget::m_size).Add("pivot", &UiWidget::m_pivot).Add("color", &UiWidget::m_color);
    fields.Add("depth", &UiWidget::m_depth)
        .Add("aspect", &UiWidget::m_aspect)
        .Add("ratio", &UiWidget::m_ratio);
    fields.Inherit<Renderer>();
}

void UiTied::OnSight(bool isInSight) {
    std::vector<UiTied*>& all = UiOrder::Get().m_tied;
    isInSight ? all.push_back(this) : void(std::erase(all, this));
}
void UiTied::Tie(Ref<UiWidget> widget, bool inFront) {
    m_widget = widget;
    m_isInFront = inFront;
}
void UiTied::Describe(Fields<UiTied>& fields) {
    fields.Add("widget", &UiTied::m_widget).Add("inFront", &UiTied::m_isInFront);
}

UiOrder& UiOrder::Get() {
    return Static<UiOrder>();
}

void UiOrder::Add(UiWidget& widget) {
    widget.m_place = int(m_widgets.size());
    m_widgets.push_back(&widget);
}

void UiOrder::Remove(UiWidget& widget) {
    if (widget.m_place < 0) return;
    m_widgets.back()->m_place = widget.m_place;
    m_widgets[size_t(widget.m_place)] = m_widgets.back();
    m_widgets.pop_back();
    widget.m_place = -1;
    widget.m_wasDrawn = false;
}

void UiOrder::Update() {
    m_items.clear();
    UiPanel* panel = nullptr;  // most widgets have the same panel as the one before
    int depth = 0;
    for (UiWidget* widget : m_widgets) {
        if (UiPanel* own = widget->Panel().Get(); own != panel) {
            panel = own;
            depth = own ? own->Depth() : 0;
        }
        m_items.push_back({{depth, panel ? panel->Age() : 0, widget->m_depth, widget->m_age}, widget, panel});
    }
    std::sort(m_items.begin(), m_items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
    int queue = k_firstQueue;
    panel = nullptr;
    for (const Item& item : m_items) {
        item.widget->SetQueue(queue += k_queuesEach);
        item.widget->m_wasDrawn = true;
        if (item.panel && item.panel != panel) item.panel->m_queue = queue;
        panel = item.panel;
    }
    for (UiTied* tied : m_tied)
        if (tied->m_widget)
            for (Ref<Renderer> renderer : tied->GetComponentsInChildren<Renderer>())
                renderer->SetQueue(tied->m_widget->Queue() + (tied->m_isInFront ? 1 : -1));
}
