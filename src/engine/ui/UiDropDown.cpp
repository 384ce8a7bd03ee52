#include "engine/ui/UiDropDown.h"

#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/templates/Template.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiScrollView.h"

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
    Ref<Node> rows = m_item->Parent();
    for (Ref<Node> child : rows->Children())
        if (child != m_item) Destroy(child);
    if (!isOpen) return;
    for (int i = 0; i < m_items.Count(); ++i) {
        Ref<Node> item = Clone(m_item, rows);
        SetText(item->GetComponentInChildren<UiLabel>(true), m_items[i]);
        item->SetActive(true);
        item->GetComponent<UiTouchBox>()->Clicked.Add({this, [this, i] {
                                                           Open(false);
                                                           Choose(i);
                                                       }});
    }
    FitList();
}

void UiDropDown::FitList() {
    Ref<UiGrid> grid = m_item->Parent()->GetComponent<UiGrid>();
    if (!grid) return;
    grid->Reposition();
    float row = grid->CellSize().y, height = row * float(std::min(m_items.Count(), m_mostRows));
    if (Ref<UiWidget> back = m_list->GetComponent<UiWidget>()) {
        if (!m_frame) m_frame = back->Size().y - row;
        back->SetSize({back->Size().x, *m_frame + height});
    }
    if (Ref<UiScrollView> view = m_list->GetComponentInChildren<UiScrollView>()) {
        Rect region = view->Panel()->Region();
        view->Panel()->SetRegion({region.x, region.y + region.height - height, region.width, height});
        view->ResetPosition();
    }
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
    fields.Add("mostRows", &UiDropDown::m_mostRows).Add("onChange", &UiDropDown::m_onChange);
}
