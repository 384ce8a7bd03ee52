#include "engine/ui/UiToggle.h"

#include <algorithm>

#include "engine/core/Static.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"

namespace {
struct TogglesOn {
    std::vector<Ref<UiToggle>> all;
};
std::vector<Ref<UiToggle>>& All() {
    return Static<TogglesOn>().all;
}

/// The toggles that a choice can switch off: all those on the screen; for a toggle that is still hidden,
/// those that will appear with it.
std::vector<Ref<UiToggle>> Rivals(const Ref<Node>& node) {
    if (node->IsActiveInTree()) return All();
    Ref<Node> hidden = node;
    while (hidden->Parent() && !hidden->Parent()->IsActiveInTree()) hidden = hidden->Parent();
    return hidden->GetComponentsInChildren<UiToggle>(true).Items();
}
}  // namespace

void UiToggle::Awake() {
    Show();
}
void UiToggle::OnEnable() {
    All().push_back(this);
}
void UiToggle::OnDisable() {
    std::erase(All(), Ref<UiToggle>(this));
}

void UiToggle::Show() {
    if (m_whenOn) m_whenOn->SetActive(m_isOn);
    if (m_whenOff) m_whenOff->SetActive(!m_isOn);
}

void UiToggle::Set(bool on, bool tell) {
    if (m_isOn == on) return;
    m_isOn = on;
    Show();
    if (on && m_group != 0)
        for (Ref<UiToggle> other : Rivals(GetNode()))
            if (other && other != this && other->m_group == m_group) other->Set(false, tell);
    if (!tell) return;
    UiEvents::Report report(this);
    m_onChange.Invoke(on, this);
    Changed.CallEach("a toggle's change", on);
}

void UiToggle::OnUiClick() {
    if (!IsOn() || (m_isOn && m_group != 0)) return;
    if (m_group == 0) UiIntent::Renew(*GetNode());  // a double click must not switch it back
    Set(!m_isOn);
}

void UiToggle::Describe(Fields<UiToggle>& fields) {
    fields.Add("on", &UiToggle::m_isOn).Add("group", &UiToggle::m_group);
    fields.Add("whenOn", &UiToggle::m_whenOn).Add("whenOff", &UiToggle::m_whenOff);
    fields.Add("onChange", &UiToggle::m_onChange);
}
