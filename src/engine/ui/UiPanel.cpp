#include "engine/ui/UiPanel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Stage.h"
#include "engine/ui/UiWidget.h"

UiPanel::UiPanel() : m_age(Stage::NextAge()) {}

void UiPanel::Awake() {
    UiOrder::Get().PanelsChanged();
}
void UiPanel::OnDestroy() {
    UiOrder::Get().PanelsChanged();
}

Ref<UiPanel> UiPanel::Above() const {
    Ref<Node> parent = GetNode()->Parent();
    return parent ? parent->GetComponentInParent<UiPanel>() : nullptr;
}

int UiPanel::Depth() const {
    Ref<UiPanel> above = m_isRelative ? Above() : nullptr;
    return above ? above->Depth() + m_depth : m_depth;
}

Rect UiPanel::Region() const {
    return m_clipping == UiClipping::None ? UiRoot::Area() : m_region;
}

Bounds UiPanel::WorldBox() const {
    Rect region = Region();
    return GetNode()->WorldMatrix().Box(
        {{region.x, region.y}, {region.x + region.width, region.y + region.height}});
}

std::optional<Rect> UiPanel::ClipArea() const {
    // The panels above limit it, too.
    Ref<UiPanel> above = Above();
    std::optional<Rect> outer = above ? above->ClipArea() : std::nullopt;
    if (m_clipping != UiClipping::Clip) return outer;
    Bounds box = WorldBox();
    if (outer) {
        box.min = {std::max(box.min.x, outer->x), std::max(box.min.y, outer->y)};
        box.max = {std::min(box.max.x, outer->x + outer->width),
                   std::min(box.max.y, outer->y + outer->height)};
    }
    return Rect{box.min.x, box.min.y, std::max(box.max.x - box.min.x, 0.f),
                std::max(box.max.y - box.min.y, 0.f)};
}

void UiPanel::Describe(Fields<UiPanel>& fields) {
    fields.Add("depth", &UiPanel::m_depth)
        .Add("relative", &UiPanel::m_isRelative)
        .Add("alpha", &UiPanel::m_alpha)
        .Add("clipping", &UiPanel::m_clipping);
    fields.Add("region", &UiPanel::m_region);
}

void UiRoot::Fit() {
    float scale = 2 / Height();
    if (GetNode()->LocalScale().x != scale) GetNode()->SetLocalScale({scale, scale, scale});
}
float UiRoot::Height() {
    return std::max(k_activeHeight, k_leastWidth / Screen::Aspect());
}
float UiRoot::Width() {
    return Height() * Screen::Aspect();
}

Ref<UiSpring> UiSpring::Begin(Ref<Node> node, Vector3 target, float strength, Callback<void()> onFinished) {
    Ref<UiSpring> spring = node->GetComponent<UiSpring>();
    if (!spring) spring = node->AddComponent<UiSpring>();
    spring->m_target = target;
    spring->m_strength = strength;
    spring->m_onFinished = std::move(onFinished);
    spring->SetEnabled(true);
    return spring;
}

void UiSpring::Stop(Ref<Node> node) {
    if (Ref<UiSpring> spring = node ? node->GetComponent<UiSpring>() : nullptr) spring->SetEnabled(false);
}

void UiSpring::Update() {
    // Moves equally at any frame rate.
    float share = 1 - std::exp(-m_strength * Time::UnscaledDelta());
    Vector3 next = Lerp(GetNode()->LocalPosition(), m_target, share);
    if ((next - m_target).Length() > 0.5f) return GetNode()->SetLocalPosition(next);
    GetNode()->SetLocalPosition(m_target);
    SetEnabled(false);
    Callback<void()> onFinished = std::move(m_onFinished);
    onFinished();
}
