#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "data/RowReader.h"
#include "objects/merge/ObjectEnums.h"

class DrawnObject;
class LootTable;
struct LootListDefinition;

/// What a tap on an object does: loot, an effect, named behaviours, the object's end. An object that is
/// tapped keeps its state in a `Component_OnTapBehavior`.
struct OnTapBehaviorDefinition {
    /// None for a row that defines no behaviour.
    static std::unique_ptr<OnTapBehaviorDefinition> CreateIfHasBehaviors(const ExcelRow& row);
    static void Describe(Fields<OnTapBehaviorDefinition>& fields);
    static void RegisterColumns(std::string_view table);

    LootTableName CreateOnTap;
    RangeI CreationCount_Range{1, 1};
    std::optional<bool> UseLootOrb;      // whether the loot comes in bubbles
    bool UseLootOrbWhenTooFull = false;  // only loot that finds no room does
    bool DieOnTap = false, ShrinkOnTap = false;
    TemplateName OnTapParticles;
    SoundName AudioClip;
    CallName Event_CustomTapFunction;
    /// These also run without taps; one that returns true ends the row.
    std::vector<CallName> Event_CustomTapFunctionAlways;
    float AutoTap_Seconds = 0;
    int RechargesTaps = 0;  // 0 for no recharge
    float RechargeTapEveryNSeconds = 0;
    bool UseRealTime = false;  // taps also come back while the game is closed
    int OnTapGemCost = 0;      // the price of its first tap in the camp

    // Given with each tap that gave all its loot.
    Ptr<LootListDefinition> BonusLootList;
    LootTableName BonusLoot, BonusLoot_2;
    RangeI BonusLootCount_Range{1, 1}, BonusLoot_2_CountRange{1, 1};
    float BonusLoot_2_Chance = 1;

    // Sets of `TapBehaviorInput`: which inputs give no loot, and which run no behaviour.
    int OnTap_InvalidInput = 0, CustomTap_InvalidInput = 0;
    static bool Rejects(int inputs, TapBehaviorInput input) {
        return inputs != 0 && (inputs & int(input)) == int(input);
    }

    bool HasOnTapGemCost() const { return OnTapGemCost > 0; }
    bool Has_AutoTap() const { return AutoTap_Seconds > 0; }

    /// Uses up a tap, if there is one left.
    void ActivateTapBehavior(Ref<DrawnObject> object, TapBehaviorInput input) const;
    /// Asks for the gems that the first tap costs.
    void TryCollectTapPayment(Ref<DrawnObject> object) const;
    /// All objects that a tap can give.
    std::vector<std::string> ScrapePrefabNames() const;
};
