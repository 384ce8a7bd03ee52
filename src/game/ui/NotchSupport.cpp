#include "ui/NotchSupport.h"

#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/platform/Device.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiPanel.h"
#include "popups/ToastMgr.h"

void NotchSupport::Start() {
    if (!GetComponent<UiPanel>()) return;
    Rect safe = Device::SafeArea();
    if (std::abs(safe.width - float(Screen::Width())) > 1 ||
        std::abs(safe.height - float(Screen::Height())) > 1)
        Fit();
    if (Ref<ToastMgr> toasts = ToastMgr::Instance())
        toasts->DimensionsChanged.Add({this, &NotchSupport::Fit});
}

/// For its contents, the panel's left and right edges replace the screen's. Top and bottom stay the same.
void NotchSupport::Fit() {
    Rect safe = Device::SafeArea();
    float scale = UiRoot::Height() / float(Screen::Height());
    bool isClear = ToastMgr::Instance() && ToastMgr::Instance()->IsNotchUIEnabled();
    int left = isClear ? int(safe.x * scale) : 0;
    int right = isClear ? int((float(Screen::Width()) - safe.x - safe.width) * scale) : 0;

    GetComponent<UiPanel>()->SetClipping(UiClipping::Constrain);
    Ref<UiAnchor> anchor = GetComponent<UiAnchor>();
    if (!anchor) anchor = AddComponent<UiAnchor>();
    anchor->left = UiAnchorEdge{nullptr, 0, left};
    anchor->right = UiAnchorEdge{nullptr, 1, -right};
    anchor->bottom = UiAnchorEdge{nullptr, 0, 0};
    anchor->top = UiAnchorEdge{nullptr, 1, 0};
}
