#pragma once
#include "engine/core/Component.h"

class UiSprite;

/// Stays on the screen while a pack is fetched. A tap shows more.
class Component_BundleDownloadIndicator : public Component {
public:
    void Update() override;
    void OnButtonClick();
    static void Describe(Fields<Component_BundleDownloadIndicator>& fields);

private:
    Ref<Node> Indicator;                      // the whole of it
    Ref<Node> Downloading, Failed, NeedWifi;  // one of them is seen
    Ref<UiSprite> DowloadSprite;              // its fill shows the progress
};
