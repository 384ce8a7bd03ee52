#include "ui/HudDrawer.h"

#include <algorithm>

#include "board/input/InputManager.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiPanel.h"
#include "popups/CloseBox.h"

void HudDrawer::Describe(Fields<HudDrawer>& fields) {
    using T = HudDrawer;
    fields.Require<&T::m_slide>().Require<&T::m_page>().Require<&T::m_tools>();
    fields.Add<&T::m_whenIn>().Add<&T::m_whenOut>().Require<&T::m_backKey>();
    fields.Handler<&T::Toggle>();
}

void HudDrawer::Toggle() {
    m_isOut = !m_isOut;
    Show(m_whenIn, !m_isOut);
    Show(m_whenOut, m_isOut);
    m_backKey->SetEnabled(m_isOut);
    if (m_isOut) FitPage();
    Slide();
}

void HudDrawer::Slide() {
    Tweens::Stop(m_slide, "Drawer");
    Tweens::Start(m_slide, {.name = "Drawer",
                            .kind = TweenKind::MoveTo,
                            .seconds = 0.2f,
                            .x = m_isOut ? -m_page->Size().x : 0,
                            .onComplete = {this, [this] { Show(m_page, m_isOut); }}});
}

int HudDrawer::CountTools() const {
    int count = 0;
    for (const Ref<Node>& tool : m_tools->GetNode()->Children()) count += tool->IsActiveSelf();
    return count;
}
void HudDrawer::Update() {
    if (!m_isOut) return;
    if (InputManager::InputJustPressed(KeyInputID::MainAction) && !InputManager::NGUI_HasPriority())
        return Toggle();
    if (CountTools() == m_count) return;
    FitPage();
    Slide();
}

void HudDrawer::FitPage() {
    constexpr float k_margin = 30, k_marginBelow = 62;
    constexpr float k_strip = 284;  // at the lower edge: the info strip, and the corner to the map
    constexpr int k_leastLines = 5;
    constexpr float k_tab = 130;  // the tab must never extend below the page
    Show(m_page, true);
    m_count = CountTools();
    Ref<Node> screen = GetComponentInParent<UiRoot>()->GetNode();
    float edge = m_slide->ToLocal(screen->ToWorld({0, UiRoot::Area().y})).y;
    float bottom = std::min(edge + k_strip, -k_tab);

    // One column beside the board, if there is room below the other tabs.
    Vector2 cell = m_tools->CellSize();
    int mostLines = std::max(ToInt((-bottom - k_marginBelow) / cell.y), k_leastLines);
    int columns = std::max((m_count + mostLines - 1) / mostLines, 1),
        lines = (m_count + columns - 1) / columns;
    m_tools->SetPerLine(columns);
    m_tools->Reposition();
    m_page->SetSize({2 * k_margin + float(columns) * cell.x, k_marginBelow + float(lines) * cell.y});

    // If the tab is far down, the page extends upwards.
    Vector3 place = m_page->GetNode()->LocalPosition();
    place.y = std::max(bottom + m_page->Size().y, 0.f);
    m_page->GetNode()->SetLocalPosition(place);
}
