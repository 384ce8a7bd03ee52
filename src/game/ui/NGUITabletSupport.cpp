#include "ui/NGUITabletSupport.h"

#include <cmath>

#include "engine/core/Node.h"
#include "engine/drawing/Screen.h"
#include "popups/GuiManager.h"

void SerializeUISprite::Describe(Fields<SerializeUISprite>& fields) {
    using T = SerializeUISprite;
    fields.Add<&T::left>().Add<&T::right>().Add<&T::bottom>().Add<&T::top>();
    fields.Add<&T::width>().Add<&T::height>().Add<&T::aspect>().Add<&T::aspectRatio>();
}

void NGUITabletSupport::Describe(Fields<NGUITabletSupport>& fields) {
    using T = NGUITabletSupport;
    fields.Add<&T::scaleWithoutZ>().Add<&T::OnlyScale>().Add<&T::phone>().Add<&T::tablet>();
}

void NGUITabletSupport::Awake() {
    bool isTablet = GuiManager::Aspect4x3();
    if (isTablet) GetNode()->SetLocalScale({scaleWithoutZ, scaleWithoutZ, GetNode()->LocalScale().z});
    if (OnlyScale || !phone || !tablet) return;
    const SerializeUISprite& layout = isTablet ? *tablet : *phone;
    Ref<UiWidget> widget = GetComponent<UiWidget>();
    widget->SetSize({float(layout.width), float(layout.height)});
    widget->SetAspect(layout.aspect, layout.aspectRatio);
    Ref<UiAnchor> anchor = GetComponent<UiAnchor>();
    if (!anchor) anchor = AddComponent<UiAnchor>();
    anchor->left = layout.left;
    anchor->right = layout.right;
    anchor->bottom = layout.bottom;
    anchor->top = layout.top;
    anchor->Apply();
}

void ApplyScreenSize::OnEnable() {
    Ref<UiWidget> widget = GetComponent<UiWidget>();
    if (!widget) return;
    float unit = GuiManager::GuiPixelsToScreenPixels(1);
    auto whole = [=](int pixels) { return 2 * std::ceil(float(pixels) / unit / 2); };
    widget->SetPivot({0.5f, 0.5f});
    widget->SetSize({whole(Screen::Width()), whole(Screen::Height())});
}
