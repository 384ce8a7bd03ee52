#pragma once
#include <optional>
#include <string>

#include "data/CurrencyID.h"
#include "data/TableNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "foundation/Ranges.h"

/// What a land asks for to end its work sooner.
struct OrderDefinition {
    using Goods = Map<std::string, int>;  // counts by object

    std::string Id;
    LootGroupName lootId;  // draws the goods
    int rewardType = 0;
    int rewardValueType = 0;  // how a payment speeds up the work, as for `Event_SpeedUpWork`
    float rewardValue = 0;

    Goods DrawGoods() const;
    static Map<std::string, OrderDefinition>& All() { return Static<Map<std::string, OrderDefinition>>(); }
    static Ptr<const OrderDefinition> Find(const std::string& id) { return All().Find(id); }
    static void Load();
    static void Describe(Fields<OrderDefinition>& fields);
};

/// A kind of work that dragons do on a land.
struct WorkDefinition {
    std::string Id;
    OrderName QuestId;
    LootGroupName QuestIdLoot;  // alternatively, a group that draws an order for each work
    ObjectName VezId;           // the required dragon, or a higher one in its chain; empty for any
    int WorkTime = 0;           // seconds
    int ResourceType = 0, ResourceCost = 0, GemsCost = 0;
    LootGroupName Ads2, Ads12, Ads48, AdsMax;  // what a film saves, depending on the time left
    std::optional<RangeI> OnTapNumRangeI;      // how often a new land can be worked on

    // Its yield; these override the land's own kind.
    LootTableName CreateOnTap, DeathLoot;
    std::optional<bool> OnTapUseLootOrb;
    std::optional<RangeI> OnTapCreationCnt;

    CurrencyID Currency() const { return ResourceType <= 1 ? CurrencyID::Emblems : CurrencyID::Stone; }
    std::string ChooseOrder() const;
    /// Returns the seconds that a film saves.
    int DrawFilmSeconds(double timeRemaining) const;
    static Map<std::string, WorkDefinition>& All() { return Static<Map<std::string, WorkDefinition>>(); }
    static Ptr<const WorkDefinition> Find(const std::string& id) { return All().Find(id); }
    static void Load();
    static void Describe(Fields<WorkDefinition>& fields);
};
