#include "objects/behaviours/OnTapBehaviorDefinition.h"

#include "core/app/Faults.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"

using Taps = OnTapBehaviorDefinition;

// ---- Its columns ----

void Taps::Describe(Fields<Taps>& fields) {
    fields.Add("On Tap: Create", &Taps::CreateOnTap)
        .Add("On Tap: Creation Count", &Taps::CreationCount_Range)
        .Add("On Tap: Use Loot Orb", &Taps::UseLootOrb)
        .Add("On Tap: Use Loot Orb TooFull", &Taps::UseLootOrbWhenTooFull)
        .Add("On Tap: Die", &Taps::DieOnTap)
        .Add("On Tap: Particles", &Taps::OnTapParticles)
        .Add("On Tap: Custom Script", &Taps::Event_CustomTapFunction)
        .Add("On Tap: Custom Script Always", &Taps::Event_CustomTapFunctionAlways)
        .Add("On Tap: Audio", &Taps::AudioClip)
        .Add("On Tap: Shrink", &Taps::ShrinkOnTap)
        .Add("Auto Tap After Num Seconds", &Taps::AutoTap_Seconds)
        .Add("On Tap: Gem Cost", &Taps::OnTapGemCost);
    fields.Add("OT:InvalidInput", &Taps::OnTap_InvalidInput)
        .Add("OT:CustomInput", &Taps::CustomTap_InvalidInput)
        .Add("OT: Bonus Loot", &Taps::BonusLoot)
        .Add("OT: Bonus Loot Count", &Taps::BonusLootCount_Range)
        .Add("OT: BL2", &Taps::BonusLoot_2)
        .Add("OT: BL2 Count", &Taps::BonusLoot_2_CountRange)
        .Add("OT: BL2 Chance", &Taps::BonusLoot_2_Chance);
}

namespace {
bool HasValue(const ExcelRow& row, const char* caption) {
    return row.HasColumn(caption) && row[caption].HasValue();
}

/// Columns that the definition doesn't store as written.
struct MoreColumns {
    std::optional<float> recharge, realTimeRecharge;  // seconds
    LootListName bonusList;

    static void Describe(Fields<MoreColumns>& fields) {
        using M = MoreColumns;
        fields.Add("On Tap: Recharge Every N Seconds", &M::recharge);
        fields.Add("On Tap: Recharge Every N Seconds RealTime", &M::realTimeRecharge);
        fields.Add("OT: Bonus List", &M::bonusList);
    }
};

void SetRecharge(Taps& taps, std::optional<float> seconds, const char* complaint) {
    if (!seconds) return;
    if (*seconds <= 0) return ReportFault(complaint + ToText(*seconds));
    taps.RechargeTapEveryNSeconds = *seconds;
    ++taps.RechargesTaps;
}
}  // namespace

void Taps::RegisterColumns(std::string_view table) {
    RegisterTable<Taps>(table);
    RegisterTable<MoreColumns>(table);
}

std::unique_ptr<Taps> Taps::CreateIfHasBehaviors(const ExcelRow& row) {
    bool hasAny = false;
    for (const char* caption : {"On Tap: Create", "On Tap: Die", "On Tap: Particles", "On Tap: Custom Script",
                                "On Tap: Custom Script Always", "On Tap: Audio"})
        hasAny = hasAny || HasValue(row, caption);
    if (!hasAny) return nullptr;
    auto taps = std::make_unique<Taps>();
    for (const FieldInfo& field : FieldsOf<Taps>().All())
        if (HasValue(row, std::string(field.name).c_str()))
            ReadCell(row[field.name], *field.type, field.In(taps.get()));
    if (taps->CreateOnTap.empty()) taps->UseLootOrb.reset();
    auto more = ReadRow<MoreColumns>(row);
    SetRecharge(*taps, more.recharge, "Found an invalid On Tap Recharge Time: ");
    SetRecharge(*taps, more.realTimeRecharge, "Found an invalid On Tap Recharge Time RealTime: ");
    taps->UseRealTime = more.realTimeRecharge.value_or(0) > 0;
    if (!more.bonusList.empty()) {
        taps->BonusLootList = LootListDefinition::Find(more.bonusList);
        if (!taps->BonusLootList)
            ReportFault("Could not find Loot List with ID: " + more.bonusList + " in [" +
                        row["Prefab"].String() + "]");
    }
    return taps;
}

// ---- A tap ----

void Taps::ActivateTapBehavior(Ref<DrawnObject> object, TapBehaviorInput input) const {
    if (object->OnTapRequiresPayment()) return TryCollectTapPayment(object);
    auto state = object->GetComponent<Component_OnTapBehavior>();
    if (!state) state = object->AddComponent<Component_OnTapBehavior>();
    state->TapAlways(input);
    if (!object || !object->HasTapsAvailable()) return;
    if (!object->Definition->InfiniteTaps) {
        --object->m_tapsLeft;
        object->RefreshShrinkScaleFromTapOrHarvest();
        object->TryRechargeTap();
    }
    state->Tap(input);
}

void Taps::TryCollectTapPayment(Ref<DrawnObject> object) const {
    auto question = Make<ModalConfirmPurchaseDefinition>(
        Localization::Get("Script/UnlockAsk"),
        Format(Localization::Get("Script/Dialog_ConfirmUnlock_Body"), object->Definition->Name()),
        CurrencyID::Premium, OnTapGemCost);
    question->FocalObject = object->Definition->PrefabName;
    question->ShowRaysForFocalObject = true;
    question->ConfirmCallback = {object, &DrawnObject::TapPaymentConfirmed};
    PopupManager::Show(PurchasePresets::PurchaseConfirmation(question));
}

// ---- What it can give ----

namespace {
void AddLootPrefabNameTable(std::vector<std::string>& names, const std::string& tableName) {
    Ptr<LootTable> table = tableName.empty() ? nullptr : LootTable::GetLoot_CreateIfNecessary(tableName);
    if (!table) return;
    for (const LootItemChancePair& entry : table->GetAllLootPairs())
        if (entry.m_subLootTableName.empty())
            names.push_back(entry.m_objectDefinitionID);
        else
            AddLootPrefabNameTable(names, entry.m_subLootTableName);
}
}  // namespace

std::vector<std::string> Taps::ScrapePrefabNames() const {
    std::vector<std::string> names;
    if (BonusLootList)
        for (const ItemAmountPair& item : BonusLootList->Items) names.push_back(item.ItemID);
    for (const std::string& table : {CreateOnTap, BonusLoot, BonusLoot_2})
        AddLootPrefabNameTable(names, table);
    return names;
}
