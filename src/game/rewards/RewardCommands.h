#pragma once
#include "engine/core/List.h"
#include "server/client/RewardData.h"

struct ServerReward;

/// Does what the reward's command says; an unknown one does nothing. Throws when it must be tried again
/// another time.
void RunRewardCommand(const ServerReward& reward);

/// The first object that it gives; empty for a reward without any.
std::string FirstObject(const ServerReward& reward);

/// Gives the player those objects that exist.
void SendItems(const List<RewardData>& items);
