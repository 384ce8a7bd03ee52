#include "ui/Component_VictoryPopup.h"

#include <utility>

#include "board/input/InputManager.h"
#include "engine/core/Text.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"

void Component_VictoryPopup::Describe(Fields<Component_VictoryPopup>& fields) {
    using T = Component_VictoryPopup;
    fields.Require("Card", &T::m_card).Require("Animator", &T::m_animator);
    fields.Require<&T::bulletPanel>().Add<&T::title>().Add<&T::description>();
    fields.Handler<&T::OnHeaderAnimOver>().Handler<&T::OnBulletsAnimOver>();
}

void Component_VictoryPopup::Awake() {
    SetUpdating(false);  // it only waits for a tap
}

void Component_VictoryPopup::Show(const std::string& header, const std::string& text,
                                  Callback<void()> whenHidden) {
    SetUpdating(false);
    SetText(title, header);
    SetText(description, text.empty() ? "" : "• " + Replaced(text, "\n", "\n• "));
    _onPopupHidden = std::move(whenHidden);
    ::Show(bulletPanel, false);
    ::Show(m_card, true);
    m_animator->Play(text.empty() ? "Play" : "Play_Bulletted");
}

void Component_VictoryPopup::OnHeaderAnimOver() {
    if (!description || description->Text().empty()) return Hide();
    ::Show(bulletPanel, true);
}
void Component_VictoryPopup::OnBulletsAnimOver() {
    SetUpdating(true);
}
void Component_VictoryPopup::Update() {
    if (InputManager::InputJustPressed(KeyInputID::MainAction)) Hide();
}

void Component_VictoryPopup::Hide() {
    if (!IsShowing()) return;
    SetUpdating(false);
    ::Show(m_card, false);
    if (auto tell = std::exchange(_onPopupHidden, {})) tell();
}

bool Component_VictoryPopup::IsShowing() const {
    return m_card && m_card->IsActiveSelf();
}
std::string Component_VictoryPopup::Title() const {
    return title ? title->Text() : "";
}
