#pragma once
#include <string>

#include "engine/core/Component.h"

class UiLabel;
class UiProgressBar;

/// A bar that hangs over something on the board.
class Component_ProgressMeter : public Component {
public:
    /// Interface units to world units.
    static constexpr Vector3 k_NGUItoWorldProgressMeterScale{1 / 240.f, 1 / 240.f, 1};

    /// The offset is the bar's height above what it follows.
    void Init(Ref<Node> objectToFollow, const std::string& barPrefabName, float verticalOffset,
              bool searchForLabel);
    /// Ends the meter with its bar.
    void DetachProgressBar();

    Ref<Node> ProgressBar;
    Ref<UiProgressBar> ProgressBarSlider;
    Ref<UiLabel> OptionalLabel;
};
