#pragma once
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Bindings.h"
#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

enum class CreateReason : int;

ENUM(ZoEggBankItemDropEvent, None, DailyChest, Zozi)
/// What is being drawn: a closed egg's contents, or one of the three things that a decision egg offers.
ENUM(EggContentSlot, None, Unopened, Decision1, Decision2, Decision3)
/// Copies something in the bank, or prefers things that the player has bought: all kinds equally, or more
/// for frequent purchases.
ENUM(SpecialSelector, None, Dupe, Purchased, PurchasedWeighted)

/// The chance that something brings that many eggs.
struct ZoEggBankItemDropChanceData {
    std::string Event;
    float Chance = 0;
    int Count = 0;
    static void Describe(Fields<ZoEggBankItemDropChanceData>& fields);
};
struct ZoEggBankEggContentData {
    std::string Slot;
    std::vector<KindName> Type;
    std::string Misc;
    float Chance = 0;

    SpecialSelector Selector() const;
    static void Describe(Fields<ZoEggBankEggContentData>& fields);
};
/// Possible contents of the mystery egg.
struct ZoEggBankMysteryEggLootData {
    std::string saveId;
    ObjectName prefabId;
    int weight = 0, minDrops = 0, maxDrops = 0;
    static void Describe(Fields<ZoEggBankMysteryEggLootData>& fields);
};
struct ZoEggBankMysteryEggLoot {
    std::string prefabId;
    int count = 0;
};

/// The tables of the egg bank, and drawing from them.
struct ZoEggBankItemDropManager {
    struct Statics {
        Map<ZoEggBankItemDropEvent, List<ZoEggBankItemDropChanceData>> DropChances;
        Map<EggContentSlot, List<ZoEggBankEggContentData>> EggContent;
        List<ZoEggBankMysteryEggLootData> MysteryEggLoots;
    };
    static Statics& S() { return Static<Statics>(); }
    static void Init();

    static int GetSpawnedEggCount(ZoEggBankItemDropEvent event);
    /// The eggs that come with it, by kind name.
    static List<std::string> TrySpawnEggBankItems(ZoEggBankItemDropEvent event);
    /// The same, but puts them on the board from that place. Does nothing without an egg bank.
    static void DropEggs(ZoEggBankItemDropEvent event, Vector2 place, CreateReason reason);
    /// None if the slot has no rows.
    static Ptr<const ZoEggBankEggContentData> GetEggContent(EggContentSlot slot);
    static ZoEggBankMysteryEggLoot GetRandomMysteryEggLoot();
};
