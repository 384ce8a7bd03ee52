#pragma once
#include <string>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Object.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "events/live/ZoLiveEventResponse.h"
#include "foundation/Ranges.h"

class ModalDialogDefinition;
class ZoEventDefinition;

ENUM(GachaLevel, Small, Medium, Large, ExtraLarge)

/// The vaults of the present event: chests for gems, with points and things of the event in them. The little
/// one is free once every three hours.
class ZoGachaManager : public Object {
public:
    static constexpr int k_levels = 4;
    /// Of each level in the events' records.
    static constexpr const char* k_keys[k_levels] = {"small", "medium", "large", "extra_large"};
    static constexpr int64_t k_gachaUnlockPeriod = 3 * 3600;  // seconds

    /// None when the event has no vaults.
    static Ptr<const LiveEventGachaRO> GetGachaDefinition();
    /// None when the event lacks it.
    static Ptr<const LiveEventGachaTierRO> GetTier(GachaLevel level);
    /// The player has yet to see them, which is remembered until he has.
    static constexpr const char* k_newVaults = "EVENT_VAULTS_OPENED";  // the event's id
    static void NoteOpened(const ZoEventDefinition& event);
    static void NoteSeen();
    /// Shows him new ones, in their level; none when he knows them.
    static Shared<ModalDialogDefinition> DueVaults();
    static bool IsGachaFree();
    static std::string GetGachaCountdownText();
    /// Asks first, unless it is free. The chest comes onto the board.
    static Task<> TryPurchaseGacha(GachaLevel level);

    // ---- What is in them ----
    /// Points at least and at most.
    static RangeI GetRewardPoints(const LiveEventGachaTierRO& tier);
    /// The first kinds that one may find there.
    static std::vector<std::string> GetRewardPrefabNames(const LiveEventGachaTierRO& tier, int limit);
    /// One by its weight; nothing without any.
    static LiveEventGachaEntryRO GetRewardsFromGachaEntries(
        const std::vector<LiveEventGachaEntryRO>& entries);

private:
    static void Give(const LiveEventGachaTierRO& tier, int cost);
};
