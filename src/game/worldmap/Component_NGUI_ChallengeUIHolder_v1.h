#pragma once
#include "engine/core/Component.h"

class FocalObjectView;
class LevelData;
class UiLabel;

/// Shows what a challenge that can only be won once gives, and its time limit.
class Component_NGUI_ChallengeUIHolder_v1 : public Component {
public:
    void Init(const LevelData& level);
    static void Describe(Fields<Component_NGUI_ChallengeUIHolder_v1>& fields);

private:
    Ref<FocalObjectView> RewardIcon;
    Ref<UiLabel> RewardDescription, ChallengeTimeLimit;
};
