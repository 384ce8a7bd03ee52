#pragma once
#include "engine/core/Component.h"

/// What players should know before they play: the rules, what happens to their data, and the ages
/// that the game is made for.
class UserIdentifyPanel : public Component {
public:
    /// Asks who the player is.
    void ShowRealName();
    static void Describe(Fields<UserIdentifyPanel>& fields);

private:
    void ShowNoticeYszc();
    void ShowNoticeYhxy();
    void ShowNoticeSlts();
};
