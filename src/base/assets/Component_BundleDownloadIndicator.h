#pragma once
#include "engine/core/Component.h"

class UiSprite;

/// Stays on the screen while a pack is downloaded. A tap shows more.
class Component_BundleDownloadIndicator : public Component {
public:
    void Update() override;
    void OnButtonClick();
    static void Describe(Fields<Component_BundleDownloadIndicator>& fields);

private:
    Ref<Node> Indicator;                      // the root of the indicator
    Ref<Node> Downloading, Failed, NeedWifi;  // only one of them is shown
    Ref<UiSprite> DowloadSprite;              // its fill shows the progress
};
