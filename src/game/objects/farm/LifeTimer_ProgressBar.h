#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class Component_DarwnObjectBridge;
class UiLabel;
class UiProgressBar;

/// Shows how long the object in a popup will still live.
class LifeTimer_ProgressBar : public Component {
public:
    void Start() override;
    static void Describe(Fields<LifeTimer_ProgressBar>& fields);

private:
    Task<> ShowProgress();

    Ref<UiProgressBar> ProgressBar;
    Ref<UiLabel> TimeLabel;
    bool AutoClosePanel = false;  // closes the popup together with the object
    Ref<Component_DarwnObjectBridge> bridge;
};
