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

/// The current event's vaults: chests for gems, containing points and things from the event. The little one
/// is free every three hours.
class ZoGachaManager : public Object {
public:
    static constexpr int k_levels = 4;
    /// The name of each level in the events' records.
    static constexpr const char* k_keys[k_levels] = {"small", "medium", "large", "extra_large"};
    static constexpr int64_t k_gachaUnlockPeriod = 3 * 3600;  // seconds

    /// None if the event has no vaults.
    static Ptr<const LiveEventGachaRO> GetGachaDefinition();
    /// None if the event doesn't have it.
    static Ptr<const LiveEventGachaTierRO> GetTier(GachaLevel level);
    /// Stored until the player has seen the new vaults.
    static constexpr const char* k_newVaults = "EVENT_VAULTS_OPENED";  // the event's id
    static void NoteOpened(const ZoEventDefinition& event);
    static void NoteSeen();
    /// Shows new ones to a player in their level; none if they have been seen.
    static Shared<ModalDialogDefinition> DueVaults();
    static bool IsGachaFree();
    static std::string GetGachaCountdownText();
    /// Asks first, unless it is free. The chest appears on the board.
    static Task<> TryPurchaseGacha(GachaLevel level);

    // ---- What is in them ----
    /// The least and most points.
    static RangeI GetRewardPoints(const LiveEventGachaTierRO& tier);
    /// The first few kinds that it may contain.
    static std::vector<std::string> GetRewardPrefabNames(const LiveEventGachaTierRO& tier, int limit);
    /// One, drawn by weight; empty if there are none.
    static LiveEventGachaEntryRO GetRewardsFromGachaEntries(
        const std::vector<LiveEventGachaEntryRO>& entries);

private:
    static void Give(const LiveEventGachaTierRO& tier, int cost);
};
