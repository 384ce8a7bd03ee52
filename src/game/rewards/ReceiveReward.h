#pragma once
#include "engine/core/Component.h"

/// The button on the camp's screen with which the player takes what the server has sent. It shows while there
/// is something.
class ReceiveReward : public Component {
public:
    void Start() override;
    void OnDestroy() override;
    void GetReceiveReward();
    static void Describe(Fields<ReceiveReward>& fields);

private:
    void ShowButton();

    Ref<Node> RewardBtn;
};
