#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

/// On a picture that covers the whole screen: removes it once the player has seen it, or its clip ends.
class ZoScreenTakeoverAnimation : public Component {
public:
    void Init(Callback<void()> onTutorialConfirmed) { _onTutorialConfirmed = onTutorialConfirmed; }
    void OnTutorialConfirmClicked();
    static void Describe(Fields<ZoScreenTakeoverAnimation>& fields);

private:
    Callback<void()> _onTutorialConfirmed;
};
