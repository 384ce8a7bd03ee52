#pragma once
#include <optional>

#include "engine/core/Task.h"
#include "features/farm/WorkDefinition.h"

class DrawnObject;
struct MonsterInfo;

/// Sends dragons to work on a land, and has their work done sooner. What is known of a work is in the land's
/// `Component_VezWorkerBar`.
struct VezWorkManager {
    /// From the board, or out of the home where it sits.
    static Task<> StartWork(Ref<DrawnObject> land, MonsterInfo dragon);
    /// False when the player can't afford it; nothing when he would not, or when the work ended meanwhile.
    static Task<std::optional<bool>> CompleteWorkWithResources(Ref<DrawnObject> land, CurrencyID currency,
                                                               int cost, Ptr<const OrderDefinition> order);
    /// Asks first, if the player wants to be asked.
    static Task<bool> Confirm();
};
