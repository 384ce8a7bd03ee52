#include "ui/UIAdapter.h"

#include "engine/ui/UiWidget.h"
#include "popups/GuiManager.h"

void UIAdapter::Describe(Fields<UIAdapter>& fields) {
    fields.Add<&UIAdapter::widgets>();
}
void UIAdapter::Awake() {
    if (!GuiManager::Aspect4x3()) return;
    for (const Ref<UiWidget>& widget : widgets)
        if (widget) widget->SetAspect(UiAspect::ByHeight);
}
