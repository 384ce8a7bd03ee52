#pragma once
#include "engine/core/Component.h"

/// The camp's button for collecting what the server has sent. Visible while there is something.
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
