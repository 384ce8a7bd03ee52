#pragma once
#include "assets/IResolutionService.h"
#include "engine/core/Component.h"

class UiLabel;

/// Lets the player choose the quality of the pictures.
class Component_ResolutionChange : public Component {
public:
    /// Opens above other windows; only its own buttons close it.
    static void Open();

    void Awake() override;
    void Update() override;
    void ClickLow() { Select(ResolutionEnum::Low); }
    void ClickMid() { Select(ResolutionEnum::Middle); }
    void ClickHigh() { Select(ResolutionEnum::High); }
    void Save();
    void Close();

    static void Describe(Fields<Component_ResolutionChange>& fields);

private:
    void Select(ResolutionEnum resolution);

    Ref<UiLabel> high, mid, low;  // whether each quality is available
    Ref<UiLabel> CurrentResolution;
    Ref<Node> LowButton, MidButton, HighButton, Indicator;
    ResolutionEnum crtSettings = ResolutionEnum::Unset, userSelect = ResolutionEnum::Unset;
};
