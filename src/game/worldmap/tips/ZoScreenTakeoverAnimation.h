#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

/// On a picture that takes the whole screen: it goes once the player has seen it, or when its own clip ends.
class ZoScreenTakeoverAnimation : public Component {
public:
    void Init(Callback<void()> onTutorialConfirmed) { _onTutorialConfirmed = onTutorialConfirmed; }
    void OnTutorialConfirmClicked();
    static void Describe(Fields<ZoScreenTakeoverAnimation>& fields);

private:
    Callback<void()> _onTutorialConfirmed;
};
