#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "foundation/Ranges.h"
#include "objects/merge/ISavedPart.h"

class DrawnObject;
class LootTable;
enum class CreateReason : int;
enum class TapBehaviorInput : int;
struct OnTapBehaviorDefinition;
struct WorkDefinition;

/// The taps of one object, and the loot of the last one that it still owes because the board was full.
/// Removed once all taps are used.
class Component_OnTapBehavior : public Component, public ISavedPart {
public:
    void Awake() override;
    /// Runs the behaviours that need no tap.
    void TapAlways(TapBehaviorInput input);
    void Tap(TapBehaviorInput input);

    /// False while it still owes loot from the last tap.
    bool HasSucceeded() const { return m_tapBehaviorSuccess; }
    /// The loot still owed from a tap, from a save.
    void SetLootLeftCount(int count);
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject&) override {}
    /// What tapping an object gives; on farm land, its work decides before its kind does. None for nothing.
    static Ptr<LootTable> TapTable(const DrawnObject& owner);
    /// For objects that still owe loot.
    static void AddToLoaded(Ref<DrawnObject> object, const SaveData_DrawnObject& record);

    // For behaviours that open the whole object at once.
    void DropLoot_UseLootOrbs();
    void DropLoot_NotInOrbs();
    void Drop_Loot_CustomLootOnly();

private:
    bool IsSilent() const;
    Ptr<LootTable> CreateOnTap(TapBehaviorInput input) const;
    RangeI CreationCount() const;
    bool UsesLootOrb() const;
    void AddBonusTo(Ref<DrawnObject> orb) const;
    void SetDropCountToItemsLeftInCustomLootBundleIfAvailable();
    bool TryDropOne(LootTable* table, List<std::string>& names);
    void DropDraw(LootTable& table, List<std::string>& names);
    void DropNew(const std::string& name, CreateReason reason, List<std::string>& names);
    void DropBonus(List<std::string>& names);
    void DropDrawnObject(Ref<DrawnObject> dropped);
    void TryAttachDropParticlesTo(Ref<DrawnObject> dropped);
    void RefundATap();
    void CheckForDoneWithAllTaps();

    Ref<DrawnObject> m_owner;
    Ptr<const OnTapBehaviorDefinition> m_behavior;
    int m_lootLeftToDrop = 0;
    bool m_tapBehaviorSuccess = true;
};
