#pragma once
#include "engine/core/Component.h"

/// Keeps a panel's contents clear of a notch at the left or right of the screen, if the player wants that.
class NotchSupport : public Component {
public:
    void Start() override;

private:
    void Fit();
};
