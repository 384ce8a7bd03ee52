#pragma once
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;

struct ServerReward {
    std::string id;
    std::string msg;   // for the player: a term, or his words
    std::string cmd;   // what it does: see RewardCommands.cpp
    std::string data;  // the command's argument
};

/// Fetches what the server has for the player, rewards and support commands alike, and hands it out one at a
/// time. Each is carried out once, and the server told until it has heard.
class ServerRewardMgr : public Object {
public:
    static ServerRewardMgr& Ins();

    /// Asks the server, unless the player still has something to take. Called when the camp is ready.
    void RequestReward();
    bool HasRewards() const { return !m_rewards.IsEmpty(); }
    /// Shows the newest; it is carried out when the player has read its message.
    void GetNextReward();
    /// The same for who shows the message himself: the first that waits in the camp opens by itself.
    static Shared<ModalDialogDefinition> TakeDue();
    /// Rewards came, or one was carried out.
    Event<> ReceiveRewardEvent;

    /// One that the game makes itself.
    void AddLocalReward(ServerReward reward) { m_rewards.Add(std::move(reward)); }

private:
    Task<> CheckServerReward();
    Shared<ModalDialogDefinition> TakeNext();
    Task<> ConsumeReward(ServerReward reward, Task<std::optional<bool>> read);
    Task<> ConsumeRewardDone(std::string id);

    List<ServerReward> m_rewards;
    bool m_isAsking = false;
};
