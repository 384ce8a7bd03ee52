#pragma once
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;

struct ServerReward {
    std::string id;
    std::string msg;   // for the player: a term, or plain text
    std::string cmd;   // what it does: see RewardCommands.cpp
    std::string data;  // the command's argument
};

/// Fetches what the server has for the player, both rewards and support commands, and delivers them one at a
/// time. Each is carried out once, and reported to the server until it has answered.
class ServerRewardMgr : public Object {
public:
    static ServerRewardMgr& Ins();

    /// Asks the server, unless something is still waiting to be collected. Called when the camp is ready.
    void RequestReward();
    bool HasRewards() const { return !m_rewards.IsEmpty(); }
    /// Shows the newest one, which is carried out after the player has read its message.
    void GetNextReward();
    /// The same for callers that show the message themselves: the first in the camp opens by itself.
    static Shared<ModalDialogDefinition> TakeDue();
    /// Rewards have arrived, or one was carried out.
    Event<> ReceiveRewardEvent;

    /// Adds one made by the game itself.
    void AddLocalReward(ServerReward reward) { m_rewards.Add(std::move(reward)); }

private:
    Task<> CheckServerReward();
    Shared<ModalDialogDefinition> TakeNext();
    Task<> ConsumeReward(ServerReward reward, Task<std::optional<bool>> read);
    Task<> ConsumeRewardDone(std::string id);

    List<ServerReward> m_rewards;
    bool m_isAsking = false;
};
