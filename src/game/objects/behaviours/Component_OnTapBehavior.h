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

/// The taps of one object: what it still owes of the last one, because the board had no room. It is gone when
/// all taps are used.
class Component_OnTapBehavior : public Component, public ISavedPart {
public:
    void Awake() override;
    /// The behaviours that need no tap.
    void TapAlways(TapBehaviorInput input);
    void Tap(TapBehaviorInput input);

    /// False while it owes something of the last tap.
    bool HasSucceeded() const { return m_tapBehaviorSuccess; }
    /// The rest of a tap, from a save.
    void SetLootLeftCount(int count);
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject&) override {}
    /// What the taps of an object give: a land's work goes before its kind. None for nothing.
    static Ptr<LootTable> TapTable(const DrawnObject& owner);
    /// For objects that owe something.
    static void AddToLoaded(Ref<DrawnObject> object, const SaveData_DrawnObject& record);

    // For behaviours that open the object as a whole.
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
