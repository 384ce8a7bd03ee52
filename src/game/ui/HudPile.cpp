#include "ui/HudPile.h"

#include <algorithm>
#include <string>

#include "engine/core/Time.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "popups/CloseBox.h"

void HudPile::Describe(Fields<HudPile>& fields) {
    using T = HudPile;
    fields.Require<&T::m_pile>().Require<&T::m_pages>().Require<&T::m_number>().Require<&T::m_frame>();
    fields.Require<&T::m_backKey>().Handler<&T::Toggle>();
}

void HudPile::Toggle() {
    m_isOpen = !m_isOpen;
    m_backKey->SetEnabled(m_isOpen);
}

void HudPile::Update() {
    constexpr float k_page = 132, k_gap = 8, k_away = 560, k_speed = 14;
    int count = 0;
    for (const Ref<Node>& page : m_pages->Children()) count += page->IsActiveSelf();
    bool isPile = count > 1;
    Show(m_pile, isPile);
    if (isPile) SetText(m_number, std::to_string(count));

    // Pages behind the tab are only moved off the edge, so that they can still decide whether to appear.
    bool isOut = !isPile || m_isOpen;
    Vector3 place = m_pages->LocalPosition();
    Vector3 wanted{isOut ? 0 : k_away, isPile ? -k_page : 0, place.z};
    if (!(place == wanted)) {
        float share = std::min(Time::UnscaledDelta() * k_speed, 1.f),
              left = (wanted.x - place.x) * (1 - share);
        m_pages->SetLocalPosition({left * left < 1 ? wanted.x : wanted.x - left, wanted.y, place.z});
    }
    int shown = isPile ? 1 + (m_isOpen ? count : 0) : count;
    Vector2 size{GetComponent<UiWidget>()->Size().x, std::max(float(shown) * k_page - k_gap, 0.f)};
    if (!(GetComponent<UiWidget>()->Size() == size)) GetComponent<UiWidget>()->SetSize(size);
    Show(m_frame, isPile && m_isOpen);
    m_frame->SetSize({m_frame->Size().x, size.y + 2 * k_gap});
}
