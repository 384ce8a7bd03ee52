#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiTouchBox.h"

/// Shows one of several texts; a tap opens the list of all, and the next tap elsewhere closes it. The list is
/// as high as its items; if there are too many, those in their own panel scroll.
class UiDropDown : public Component, public IUiTouchable {
public:
    const List<std::string>& Items() const { return m_items; }
    void SetItems(List<std::string> items);
    int Chosen() const { return m_chosen; }
    void Choose(int index, bool tell = true);

    Event<int> Changed;

    void Awake() override;
    void Update() override;
    void OnDisable() override { Open(false); }
    void OnUiClick() override { Open(!m_list->IsActiveSelf()); }
    static void Describe(Fields<UiDropDown>& fields);

private:
    void Open(bool isOpen);
    void FitList();

    List<std::string> m_items;
    int m_chosen = 0;
    Ref<UiLabel> m_label;
    Ref<Node> m_list;  // contains the item that is cloned for each text; designed for one item
    Ref<Node> m_item;
    int m_mostRows = 6;
    std::optional<float> m_frame;  // how much higher the list is than its items
    Bindings m_onChange;
    bool m_wasTouched = false;
};
