#include "engine/ui/UiButton.h"

#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"

namespace {
constexpr Color k_pressedShade{0.88f, 0.88f, 0.9f, 1};
}  // namespace

void UiButton::Awake() {
    if (!m_target) m_target = GetComponent<UiWidget>();
    if (!m_moved && m_target) m_moved = m_target->GetNode();
    if (m_target && !m_normalColor) m_normalColor = m_target->GetColor();
    Show(false);
}

void UiButton::OnDisable() {
    Show(false);
}

void UiButton::SetUsable(bool isUsable) {
    m_isUsable = isUsable;
    Show(false);
}

void UiButton::SetNormalColor(Color color) {
    m_normalColor = color;
    Show(m_isPressed);
}

void UiButton::Show(bool isPressed) {
    if (m_target && m_normalColor) {
        Color shade = isPressed ? k_pressedShade : Color();
        m_target->SetGrey(m_greys && !m_isUsable);
        m_target->SetColor((*m_normalColor * shade).WithAlpha(m_target->GetColor().a));
    }
    if (m_moved && isPressed && !m_isPressed) {
        m_before = m_moved->LocalPosition();
        m_after = m_before + Vector3(m_way);
        m_moved->SetLocalPosition(m_after);
    } else if (m_moved && !isPressed && m_isPressed && m_moved->LocalPosition() == m_after) {
        m_moved->SetLocalPosition(m_before);  // otherwise a grid has moved it in the meantime
    }
    if (auto anchor = m_moved ? m_moved->GetComponent<UiAnchor>() : nullptr)
        anchor->shift = isPressed ? m_way : Vector2();
    m_isPressed = isPressed;
}

void UiButton::OnUiPress(bool isDown) {
    if (!m_isUsable) return;
    Show(isDown);
    if (!isDown) return;
    UiEvents::Report report(this);
    m_onPress.Invoke(true, this);
    PressedDown.CallEach("a button's press");
}

void UiButton::OnUiClick() {
    if (m_switches) UiIntent::Renew(*GetNode());
    Click();
}

void UiButton::Click() {
    if (!m_isUsable) return;
    UiEvents::Report report(this);
    m_onClick.Invoke(true, this);
    Clicked.CallEach("a button's click");
}

void UiButton::Describe(Fields<UiButton>& fields) {
    fields.Add("target", &UiButton::m_target).Add("moved", &UiButton::m_moved);
    fields.Add("way", &UiButton::m_way);
    fields.Add("onClick", &UiButton::m_onClick).Add("onPress", &UiButton::m_onPress);
    fields.Add("usable", &UiButton::m_isUsable).Add("greys", &UiButton::m_greys);
    fields.Add("switches", &UiButton::m_switches);
}

void UiPressScale::SetTarget(Ref<Node> target) {
    Reset();
    m_target = target;
}

void UiPressScale::Reset() {
    if (m_isPressed && m_target) m_target->SetLocalScale(m_before);
    m_isPressed = false;
}

void UiPressScale::OnUiPress(bool isDown) {
    Reset();
    if (!isDown) return;
    if (!m_target) m_target = GetNode();
    m_before = m_target->LocalScale();
    m_target->SetLocalScale(m_before * m_scale);
    m_isPressed = true;
}

void UiPressScale::Describe(Fields<UiPressScale>& fields) {
    fields.Add("target", &UiPressScale::m_target).Add("scale", &UiPressScale::m_scale);
}
