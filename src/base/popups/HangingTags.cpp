#include "popups/HangingTags.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Time.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiSprite.h"
#include "popups/UIPanelManager.h"

namespace {
constexpr double k_secondsToRise = 1;
constexpr float k_usualWidth = 300;
constexpr float k_edge = 20;  // how far the page's own thread may overlap a tag, in units

/// In pixels.
Bounds BoxOf(const UiWidget& widget, float edge = 0) {
    Rect rect = widget.LocalRect();
    rect = UiEvents::InPixels(*widget.GetNode(),
                              {rect.x + edge, rect.y + edge, rect.width - 2 * edge, rect.height - 2 * edge});
    return {{rect.x, rect.y}, {rect.x + rect.width, rect.y + rect.height}};
}

/// In pixels, without parts clipped by its panel.
Bounds SeenPartOf(const UiWidget& widget) {
    Bounds box = BoxOf(widget);
    Ref<UiPanel> panel = widget.Panel();
    if (!panel || panel->Clipping() != UiClipping::Clip) return box;
    Rect region = UiEvents::InPixels(*panel->GetNode(), panel->Region());
    box.min = {std::max(box.min.x, region.x), std::max(box.min.y, region.y)};
    box.max = {std::min(box.max.x, region.x + region.width), std::min(box.max.y, region.y + region.height)};
    return box;
}

/// Includes those that are switched off: they may come back.
List<Ref<HangingTag>> TagsBeside(const Ref<Node>& page) {
    if (!UIPanelManager::Exists()) return {};  // the scene is ending
    auto tags = UIPanelManager::Instance()->GetNode()->GetComponentsInChildren<HangingTag>(true);
    tags.RemoveAll([&](const Ref<HangingTag>& tag) { return tag->GetNode()->IsBelow(page); });
    return tags;
}

/// Everything in the same row, because a row with a gap looks torn.
Ref<Node> RowOf(const Ref<HangingTag>& tag) {
    Ref<Node> row = tag->GetNode()->Parent();
    return row && row->GetComponent<UiLine>() ? row : tag->GetNode();
}
}  // namespace

void HangingTag::Describe(Fields<HangingTag>& fields) {
    fields.Add("number", &HangingTag::m_number).Add("beside", &HangingTag::m_beside);
    fields.Add("narrowest", &HangingTag::m_narrowest).Add("widest", &HangingTag::m_widest);
}

void HangingTag::LateUpdate() {
    constexpr float k_step = 20;  // so that it doesn't tremble while the number is counting
    if (!m_number || m_number->Text() == m_shown) return;
    m_shown = m_number->Text();
    float letters = TextLayout(m_shown, m_number->Style()).Size().x;
    float width = std::ceil((letters + m_beside) / k_step) * k_step;
    Ref<UiWidget> tag = GetComponent<UiWidget>();
    tag->SetSize({Clamp(width, m_narrowest, m_widest), tag->Size().y});
}

void HangingTag::NumberGrows() {
    constexpr double k_pause = 0.5;
    double now = Time::SeenClock(), before = std::exchange(m_grewAt, now);
    if (before >= 0 && now - before < k_pause) return;
    // Otherwise a long tag would swing far into the screen.
    float share = std::min(k_usualWidth / std::max(GetComponent<UiWidget>()->Size().x, 1.f), 1.f);
    Tweens::Start(ValueTween{.seconds = 0.6f,
                             .onStep = {this, [this, share](float time) {
                                            static constexpr float k_degrees[] = {0, 4, -3, 2, 0, 0};
                                            float place = time * 4;
                                            int leg = int(place);
                                            float angle = Lerp(k_degrees[leg], k_degrees[leg + 1],
                                                               Eased(Ease::InOutSine, place - float(leg)));
                                            GetNode()->SetLocalAngles({0, 0, angle * share});
                                        }}});
}

void HangingTag::SetCovered(const Ref<Component>& page, bool isCovered) {
    if (m_coveredBy.Contains(page) == isCovered) return;
    isCovered ? m_coveredBy.Add(page) : void(m_coveredBy.Remove(page));
    SetAlpha(GetComponent<UiWidget>(), m_coveredBy.IsEmpty() ? 1 : 0);
}

void DropsIn::Apply(float share) {
    GetComponent<UiAnchor>()->shift = {0, m_height * (1 - share)};
}
void DropsIn::Describe(Fields<DropsIn>& fields) {
    fields.Add("height", &DropsIn::m_height).Inherit<TweenComponent>();
}

void CoversTags::OnDisable() {
    for (const Ref<HangingTag>& tag : TagsBeside(GetNode())) tag->SetCovered(this, false);
}

/// Only works while the page or the screen moves, and until its figures have risen behind it.
void CoversTags::LateUpdate() {
    Rect place = UiEvents::InPixels(*GetNode(), GetComponent<UiWidget>()->LocalRect());
    if (std::exchange(m_place, place) != place) m_restsAt = Time::SeenClock() + k_secondsToRise;
    if (Time::SeenClock() > m_restsAt) return;
    std::vector<Bounds> covered;
    for (const Ref<UiSprite>& sprite : GetNode()->GetComponentsInChildren<UiSprite>())
        if (sprite->GetSprite()) covered.push_back(SeenPartOf(*sprite));
    const List<Ref<HangingTag>> tags = TagsBeside(GetNode());
    List<Ref<Node>> hidden;
    for (const Ref<HangingTag>& tag : tags) {
        Bounds inner = BoxOf(*tag->GetComponent<UiWidget>(), k_edge);
        if (std::ranges::any_of(covered, [&](const Bounds& sprite) { return sprite.Intersects(inner); }))
            hidden.Add(RowOf(tag));
    }
    for (const Ref<HangingTag>& tag : tags) tag->SetCovered(this, hidden.Contains(RowOf(tag)));
}

void KeepsBelowTags::Start() {
    m_home = GetComponent<UiAnchor>()->top->offset;
}
void KeepsBelowTags::LateUpdate() {
    bool isFree = !m_row || !m_row->GetComponentInChildren<HangingTag>();
    GetComponent<UiAnchor>()->top->offset = m_home - (isFree ? 0 : m_lower);
}
void KeepsBelowTags::Describe(Fields<KeepsBelowTags>& fields) {
    fields.Add("row", &KeepsBelowTags::m_row).Require("lower", &KeepsBelowTags::m_lower);
}
