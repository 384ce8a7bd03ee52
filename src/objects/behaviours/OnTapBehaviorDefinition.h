#pragma once
#include <memory>

#include "data/RowReader.h"
#include "objects/merge/ObjectEnums.h"

class DrawnObject;

/// What a tap on an object does: loot, an effect, a named behaviour, the object's end.
struct OnTapBehaviorDefinition {
    /// None for a row that names nothing to do.
    static std::unique_ptr<OnTapBehaviorDefinition> CreateIfHasBehaviors(const ExcelRow& row);
    static void Describe(Fields<OnTapBehaviorDefinition>& fields);

    LootTableName CreateOnTap;
    RangeI CreationCount_Range{1, 1};
    bool DieOnTap = false, ShrinkOnTap = false;
    std::string Particles, Audio;
    CallName CustomScript, CustomScriptAlways;
    float AutoTap_Seconds = 0;
    int RechargesTaps = 0;  // 0 for no recharge
    int RechargeTapEveryNSeconds = 0;
    bool UseRealTime = false;  // taps come back while the game is closed, too
    int OnTapGemCost = 0;      // the price of its first tap in the camp

    bool HasOnTapGemCost() const { return OnTapGemCost > 0; }
    bool Has_AutoTap() const { return AutoTap_Seconds > 0; }

    /// Uses a tap up, if it did something.
    void ActivateTapBehavior(Ref<DrawnObject> object, TapBehaviorInput input) const;

private:
    bool DropLoot(Ref<DrawnObject> object) const;
};
