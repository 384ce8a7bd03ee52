#include "engine/ui/UiDropDown.h"

#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"

void UiDropDown::Awake() {
    Show(m_item, false);
    Show(m_list, false);
    SetText(m_label, m_chosen < m_items.Count() ? m_items[m_chosen] : "");
}

void UiDropDown::SetItems(List<std::string> items) {
    Open(false);
    m_items = std::move(items);
    m_chosen = Clamp(m_chosen, 0, std::max(m_items.Count() - 1, 0));
    SetText(m_label, m_items.IsEmpty() ? "" : m_items[m_chosen]);
}

void UiDropDown::Choose(int index, bool tell) {
    SetText(m_label, m_items[index]);
    if (std::exchange(m_chosen, index) == index || !tell) return;
    UiEvents::Report report(this);
    m_onChange.Invoke(true, this);
    Changed.CallEach("a choice", index);
}

void UiDropDown::Open(bool isOpen) {
    if (!m_list || m_list->IsActiveSelf() == isOpen) return;
    Show(m_list, isOpen);
    for (Ref<Node> child : m_list->Children())
        if (child != m_item && child->GetComponent<UiTouchBox>()) Destroy(child);
    if (!isOpen) return;
    for (int i = 0; i < m_items.Count(); ++i) {
        Ref<Node> item = Clone(m_item, m_list);
        SetText(item->GetComponentInChildren<UiLabel>(true), m_items[i]);
        item->SetActive(true);
        item->GetComponent<UiTouchBox>()->Clicked.Add({this, [this, i] {
                                                           Open(false);
                                                           Choose(i);
                                                       }});
    }
    if (Ref<UiGrid> grid = m_list->GetComponent<UiGrid>()) grid->Reposition();
}

void UiDropDown::Update() {
    bool isTouched = UiEvents::HeldTouches() > 0 || !Input::Touches().empty() || Input::IsHeld("MainAction");
    Ref<Node> pressed = UiEvents::PressedNode();
    bool isOurs = pressed && (pressed->IsBelow(GetNode()) || pressed->IsBelow(m_list));
    if (isTouched && !m_wasTouched && !isOurs) Open(false);
    m_wasTouched = isTouched;
}

void UiDropDown::Describe(Fields<UiDropDown>& fields) {
    fields.Add("items", &UiDropDown::m_items).Add("chosen", &UiDropDown::m_chosen);
    fields.Add("label", &UiDropDown::m_label)
        .Require("list", &UiDropDown::m_list)
        .Require("item", &UiDropDown::m_item);
    fields.Add("onChange", &UiDropDown::m_onChange);
}
