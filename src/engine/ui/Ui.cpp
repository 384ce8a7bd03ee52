#include "engine/ui/Ui.h"

#include "engine/core/Frame.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiDropDown.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiScrollBar.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiToggle.h"

void Show(const Ref<Node>& node, bool on) {
    if (node) node->SetActive(on);
}
void Show(const Ref<Component>& component, bool on) {
    if (component) component->GetNode()->SetActive(on);
}
void SetText(const Ref<UiLabel>& label, std::string_view text) {
    if (label) label->SetText(text);
}
void SetColor(const Ref<UiWidget>& widget, Color color) {
    if (widget) widget->SetColor(color);
}
void SetAlpha(const Ref<UiWidget>& widget, float alpha) {
    if (widget) widget->SetAlpha(alpha);
}
void SetSprite(const Ref<UiSprite>& widget, std::string_view sprite) {
    if (widget) widget->SetSprite(FindSprite(sprite));
}
void SetUsable(const Ref<UiButton>& button, bool usable) {
    if (button) button->SetUsable(usable);
}
void SetValue(const Ref<UiProgressBar>& bar, float value) {
    if (bar) bar->SetValue(value);
}
void SetChosen(const Ref<UiToggle>& toggle, bool on, bool tell) {
    if (toggle) toggle->Set(on, tell);
}

void RegisterUi() {
    RegisterComponent<UiWidget>();
    RegisterComponent<UiTied>();
    RegisterComponent<UiPanel>();
    RegisterComponent<UiRoot>();
    RegisterComponent<UiSprite>();
    RegisterComponent<UiPicture>();
    RegisterComponent<UiLabel>();
    RegisterComponent<UiTouchBox>();
    RegisterComponent<UiEventCamera>();
    RegisterComponent<UiButton>();
    RegisterComponent<UiPressScale>();
    RegisterComponent<UiToggle>();
    RegisterComponent<UiProgressBar>();
    RegisterComponent<UiSlider>();
    RegisterComponent<UiInput>();
    RegisterComponent<UiDropDown>();
    RegisterComponent<UiGrid>();
    RegisterComponent<UiTable>();
    RegisterComponent<UiLine>();
    RegisterComponent<UiScrollView>();
    RegisterComponent<UiScrollBar>();
    RegisterComponent<UiCenterOnChild>();
    RegisterComponent<UiAnchor>();
    RegisterComponent<UiFollow>();
    AddToFrame(FrameStep::InterfaceEvents, [] { UiEvents::Get().Update(); });
    AddToFrame(FrameStep::Layout, UiAnchor::ApplyAll);
    AddToFrame(FrameStep::Layout, [] { UiOrder::Get().Update(); });
}
