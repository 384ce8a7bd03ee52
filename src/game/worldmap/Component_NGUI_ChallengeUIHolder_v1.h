#pragma once
#include "engine/core/Component.h"

class FocalObjectView;
class LevelData;
class UiLabel;

/// What a challenge that is won only once gives, and how long the player has.
class Component_NGUI_ChallengeUIHolder_v1 : public Component {
public:
    void Init(const LevelData& level);
    static void Describe(Fields<Component_NGUI_ChallengeUIHolder_v1>& fields);

private:
    Ref<FocalObjectView> RewardIcon;
    Ref<UiLabel> RewardDescription, ChallengeTimeLimit;
};
