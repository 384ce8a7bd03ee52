#include "rewards/ServerRewardMgr.h"

#include "core/game/Game.h"
#include "engine/text/Localization.h"
#include "features/orders/ServerOrderMgr.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "rewards/FixRewards.h"
#include "rewards/RewardCommands.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/ApiManager.h"
#include "server/client/CLPendingApi.h"

namespace {
struct Current {
    Shared<ServerRewardMgr> instance = Make<ServerRewardMgr>();
};

std::string KeyOf(const std::string& rewardId) {
    return "Server_Reward_" + rewardId;
}
}  // namespace

ServerRewardMgr& ServerRewardMgr::Ins() {
    return *Static<Current>().instance;
}

void ServerRewardMgr::RequestReward() {
    if (HasRewards())
        ReceiveRewardEvent();  // these are still waiting
    else if (!m_isAsking)
        CheckServerReward().Forget();
}

Task<> ServerRewardMgr::CheckServerReward() {
    m_isAsking = true;
    auto [answer, error] = co_await ApiManager::GetApi<CLPendingApi>().CLPendingCheck();
    m_isAsking = false;
    if (answer) {
        // For rewards that the server no longer lists, it knows that they are done.
        List<std::string> consumed = std::exchange(ServerOrderMgr::S().ServerRewards, {});
        for (const pb::ServerReward& reward : answer->list()) {
            if (consumed.Contains(KeyOf(reward.id()))) {
                ServerOrderMgr::S().ServerRewards.Add(KeyOf(reward.id()));
                ConsumeRewardDone(reward.id()).Forget();
            } else {
                m_rewards.Add({reward.id(), reward.msg(), reward.cmd(), reward.data()});
            }
        }
        ServerOrderMgr::SaveOrders();
    }
    for (const ServerReward& reward : FixRewards::Query()) AddLocalReward(reward);
    ReceiveRewardEvent();
}

void ServerRewardMgr::GetNextReward() {
    if (HasRewards()) PopupManager::Show(TakeNext());
}

Shared<ModalDialogDefinition> ServerRewardMgr::TakeDue() {
    return Ins().HasRewards() && Game::InAHomeArea() ? Ins().TakeNext() : nullptr;
}

Shared<ModalDialogDefinition> ServerRewardMgr::TakeNext() {
    ServerReward reward = m_rewards.Last();
    m_rewards.RemoveAt(m_rewards.Count() - 1);
    ReceiveRewardEvent();  // whatever happens, this one can't be collected again
    std::string words = Localization::Get(reward.msg);
    auto message = ModalGeneric1ButtonDefinition::CreatePlain(words.empty() ? reward.msg : words);
    message->FocalObject = FirstObject(reward);
    message->ShowRaysForFocalObject = true;
    ConsumeReward(std::move(reward), message->Answer()).Forget();
    return message;
}

Task<> ServerRewardMgr::ConsumeReward(ServerReward reward, Task<std::optional<bool>> read) {
    (void)co_await std::move(read);
    // While the message was open, the server may have listed this reward again.
    if (!ServerOrderMgr::S().ServerRewards.Contains(KeyOf(reward.id))) RunRewardCommand(reward);
    if (reward.cmd == FixRewards::k_command)
        ReceiveRewardEvent();
    else
        co_await ConsumeRewardDone(reward.id);
}

Task<> ServerRewardMgr::ConsumeRewardDone(std::string id) {
    List<std::string>& consumed = ServerOrderMgr::S().ServerRewards;
    if (!consumed.Contains(KeyOf(id))) {
        consumed.Add(KeyOf(id));
        ServerOrderMgr::SaveOrders();
    }
    // Saved together with its contents. Only then may the server forget it.
    if (!co_await ZoSaveLoad::SaveAll()) co_return ReceiveRewardEvent();
    pb::CLPendingDone request;
    request.set_id(id);
    (void)co_await ApiManager::GetApi<CLPendingApi>().CLPendingDone(request);
    ReceiveRewardEvent();
}
