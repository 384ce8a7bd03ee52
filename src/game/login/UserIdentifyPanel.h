#pragma once
#include "engine/core/Component.h"

/// What the player is to know before he plays: the rules, what becomes of his data, and for which ages the
/// game is made.
class UserIdentifyPanel : public Component {
public:
    /// Asks who he is.
    void ShowRealName();
    static void Describe(Fields<UserIdentifyPanel>& fields);

private:
    void ShowNoticeYszc();
    void ShowNoticeYhxy();
    void ShowNoticeSlts();
};
