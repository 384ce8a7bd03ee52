#pragma once
#include "engine/core/Component.h"

/// Marks an object's shadow, which icons hide.
class ShadowCompanion : public Component {
public:
    void TurnOffShadow() { GetNode()->SetActive(false); }
    void TurnOnShadow() { GetNode()->SetActive(true); }
};
