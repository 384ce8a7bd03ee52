#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class Component_DarwnObjectBridge;
class UiLabel;
class UiProgressBar;

/// How long the thing still lives that a popup is about.
class LifeTimer_ProgressBar : public Component {
public:
    void Start() override;
    static void Describe(Fields<LifeTimer_ProgressBar>& fields);

private:
    Task<> ShowProgress();

    Ref<UiProgressBar> ProgressBar;
    Ref<UiLabel> TimeLabel;
    bool AutoClosePanel = false;  // the popup goes with the thing
    Ref<Component_DarwnObjectBridge> bridge;
};
