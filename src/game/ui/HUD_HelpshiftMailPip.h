#pragma once
#include "engine/core/Component.h"

/// A badge that shows while the support has answers that the player hasn't read.
class HUD_HelpshiftMailPip : public Component {
public:
    void Start() override { OnMessageCount(0); }
    void OnMessageCount(int unread);
};
