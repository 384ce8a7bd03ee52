#include "ui/Component_PageController.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"

void Component_PageController::Describe(Fields<Component_PageController>& fields) {
    fields.Require("pages", &Component_PageController::m_pages);
    fields.Add("toggles", &Component_PageController::m_toggles);
}

void Component_PageController::Awake() {
    for (size_t i = 0; i < m_toggles.size(); ++i)
        m_toggles[i]->Changed.Add({this, [this, i](bool isOn) {
                                       if (isOn) SetPage(int(i));
                                   }});
    if (!m_toggles.empty()) SetChosen(m_toggles.front(), true);
    SetPage(0);
}

void Component_PageController::SetPage(int index) {
    if (index < 0 || size_t(index) >= m_pages.size()) return;
    CurrentPage = index;
    for (size_t i = 0; i < m_pages.size(); ++i) Show(m_pages[i], int(i) == index);
}
