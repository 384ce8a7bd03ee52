#pragma once
#include "engine/core/List.h"
#include "server/client/RewardData.h"

struct ServerReward;

/// Does what the reward's command says; ignores unknown ones. Throws if it must be retried later.
void RunRewardCommand(const ServerReward& reward);

/// The first object that it gives; empty if it gives none.
std::string FirstObject(const ServerReward& reward);

/// Gives the player these objects. Throws if this version lacks one.
void SendItems(const List<RewardData>& items);
