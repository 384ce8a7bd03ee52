#pragma once
#include <optional>

#include "engine/core/Task.h"
#include "objects/farm/WorkDefinition.h"

class DrawnObject;
struct MonsterInfo;

/// Sends dragons to work on a land, and ends their work sooner. The land's
/// `Component_VezWorkerBar` has the details.
struct VezWorkManager {
    /// From the board, or out of the home that it sits in.
    static Task<> StartWork(Ref<DrawnObject> land, MonsterInfo dragon);
    /// False if the player can't afford it; none if they decline, or if the work has ended in the meantime.
    static Task<std::optional<bool>> CompleteWorkWithResources(Ref<DrawnObject> land, CurrencyID currency,
                                                               int cost, Ptr<const OrderDefinition> order);
    /// Asks first, if the player wants to be asked.
    static Task<bool> Confirm();
};
