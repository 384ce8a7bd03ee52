#include "ui/Component_NGUI_CloseWithExternalTap.h"

#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "engine/input/Input.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"
#include "popups/Component_NGUI_UITransition.h"
#include "ui/Component_NGUI_IsModal.h"

namespace {
enum class Finger { None, Down, Up };
/// The finger or mouse that controls the game.
Finger MainInput() {
    if (!InputManager::S().Enabled) return Finger::None;
    if (Input::WentDown("MainAction")) return Finger::Down;
    if (Input::WentUp("MainAction")) return Finger::Up;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began) return Finger::Down;
        if (touch.phase == TouchPhase::Ended) return Finger::Up;
    }
    return Finger::None;
}
}  // namespace

void Component_NGUI_CloseWithExternalTap::OnEnable() {
    ++Game::S().NumAndroidBackButtonHandlersShowing;
    m_justCreated = true;
    m_isPressed = false;
}

void Component_NGUI_CloseWithExternalTap::OnDisable() {
    if (Game::S().NumAndroidBackButtonHandlersShowing > 0) --Game::S().NumAndroidBackButtonHandlersShowing;
}

bool Component_NGUI_CloseWithExternalTap::IsOutside(Ref<Node> pressed) const {
    if (!pressed) return true;
    if (pressed->IsBelow(GetNode()) || pressed->GetComponent<BlockingPanel>()) return false;
    for (int up = 0; up < 3 && pressed; ++up, pressed = pressed->Parent())
        if (pressed->GetComponent<Component_NGUI_IsModal>()) return false;
    return true;
}

void Component_NGUI_CloseWithExternalTap::Update() {
    if (std::exchange(m_justCreated, false)) return;  // the tap that opened it is still being handled
    // A sign on the board has no close button.
    if (!GetComponent<Component_NGUI_IsModal>() && Game::AndroidBackButtonOrESCPressed()) return Hide();
    Finger finger = MainInput();
    if (finger == Finger::Down)
        m_isPressed = UiIntent::IsHeard(*GetNode()) && IsOutside(UiEvents::PressedNode());
    else if (finger == Finger::Up && std::exchange(m_isPressed, false))
        Hide();
}

void Component_NGUI_CloseWithExternalTap::Hide() {
    Event_ToCallWhenHideIsActivated();
    if (auto transition = GetComponent<Component_NGUI_UITransition>())
        transition->Hide();
    else
        GetNode()->SetActive(false);
}
