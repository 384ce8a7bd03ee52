#pragma once
#include "engine/core/Component.h"

/// A badge that shows while there are unread answers from support.
class HUD_HelpshiftMailPip : public Component {
public:
    void Start() override { OnMessageCount(0); }
    void OnMessageCount(int unread);
};
