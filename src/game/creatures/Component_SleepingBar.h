#pragma once
#include "engine/core/Component.h"

class Component_MonsterHome;

/// On the bar over a home: the button of a film that wakes its strongest sleeper. Only one bar has it.
class Component_SleepingBar : public Component {
public:
    static Ref<Component_SleepingBar> activeRewardedVideoButton();

    void Awake() override;
    void ShowRewardedVideoButton(Ref<Component_MonsterHome> home);
    void HideRewardedVideoButton();
    /// Ends it if this home has it.
    static void EndOffer(const Component_MonsterHome& home);
    void OnRewardedButtonClicked();
    static void Describe(Fields<Component_SleepingBar>& fields);

private:
    Ref<Node> rewardedVideoButton;
    Ref<Component_MonsterHome> showingForHome;
};
