#include "rewards/ReceiveReward.h"

#include "core/game/Game.h"
#include "foundation/logging/LoggerManager.h"
#include "rewards/ServerRewardMgr.h"

void ReceiveReward::Describe(Fields<ReceiveReward>& fields) {
    fields.Require<&ReceiveReward::RewardBtn>();
    fields.Handler<&ReceiveReward::GetReceiveReward>();
}

void ReceiveReward::Start() {
    ServerRewardMgr::Ins().ReceiveRewardEvent.Add({this, &ReceiveReward::ShowButton});
    ShowButton();
}
void ReceiveReward::OnDestroy() {
    ServerRewardMgr::Ins().ReceiveRewardEvent.Remove({this, &ReceiveReward::ShowButton});
}
void ReceiveReward::ShowButton() {
    // Its contents are for the camp.
    RewardBtn->SetActive(ServerRewardMgr::Ins().HasRewards() && Game::InAHomeArea());
}
void ReceiveReward::GetReceiveReward() {
    LoggerManager::Logger().Info("(后台发奖)点击领取奖励按钮", LoggerManager::NetWorkEventID);
    ServerRewardMgr::Ins().GetNextReward();
}
