#pragma once
#include "engine/core/Component.h"

/// The silhouette of a key on its keyhole. It shows nothing yet.
class Component_KeyObject : public Component {
public:
    void MakeDead() {}
    void MakeAlive() {}
    void ValidUnlockPending() {}
    void ValidUnlockPending_Ended() {}
};
