#include "loot/eggbank/ZoEggBankItemDropManager.h"

#include <fmt/format.h>

#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/Ranges.h"
#include "loot/eggbank/ZoEggBankManager.h"
#include "objects/merge/DrawnObject.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/TomeTip.h"

void ZoEggBankItemDropChanceData::Describe(Fields<ZoEggBankItemDropChanceData>& fields) {
    using T = ZoEggBankItemDropChanceData;
    fields.Require<&T::Event>().Require<&T::Chance>().Require<&T::Count>();
}
void ZoEggBankEggContentData::Describe(Fields<ZoEggBankEggContentData>& fields) {
    using T = ZoEggBankEggContentData;
    fields.Require<&T::Slot>().Require<&T::Type>();
    fields.Require<&T::Misc>().Require<&T::Chance>();
}
void ZoEggBankMysteryEggLootData::Describe(Fields<ZoEggBankMysteryEggLootData>& fields) {
    using T = ZoEggBankMysteryEggLootData;
    fields.Require("Save ID", &T::saveId).Require("Prefab ID", &T::prefabId).Require("Weight", &T::weight);
    fields.Require("Min Drops", &T::minDrops).Require("Max Drops", &T::maxDrops);
}

SpecialSelector ZoEggBankEggContentData::Selector() const {
    return Misc == "Dupe"         ? SpecialSelector::Dupe
           : Misc == "Unweighted" ? SpecialSelector::Purchased
           : Misc == "Weighted"   ? SpecialSelector::PurchasedWeighted
                                  : SpecialSelector::None;
}

namespace {
/// Tables use names such as "Daily Chest" and "Decision:1".
template <class E>
E Named(std::string text) {
    std::erase_if(text, [](char c) { return c == ' ' || c == ':'; });
    return ParseEnum<E>(text).value_or(E::None);
}

/// One of the rows, by weight; none if there are none.
template <class Row, class Weight>
Ptr<const Row> Draw(const List<Row>& rows, Weight Row::*weight) {
    Map<int, float> weights;
    for (int i = 0; i < rows.Count(); ++i) weights.Set(i, float(rows[i].*weight));
    return rows.IsEmpty() ? nullptr : &rows[GlobalHelpers::RandomElementWeighted(weights)];
}
}  // namespace

void ZoEggBankItemDropManager::Init() {
    using Tables = ExcelTextDatabase;
    S() = {};
    for (const ExcelRow& row : ExcelTextDatabaseLoader(Tables::kEggBankDropRates)) {
        auto chance = ReadRow<ZoEggBankItemDropChanceData>(row);
        auto event = Named<ZoEggBankItemDropEvent>(chance.Event);
        if (event == ZoEggBankItemDropEvent::None)
            LogWarning(fmt::format("Parsing egg bank drop chances: event {} not recognized!", chance.Event));
        else
            S().DropChances.GetOrAdd(event).Add(chance);
    }
    for (const ExcelRow& row : ExcelTextDatabaseLoader(Tables::kEggBankContent)) {
        auto content = ReadRow<ZoEggBankEggContentData>(row);
        S().EggContent.GetOrAdd(Named<EggContentSlot>(content.Slot)).Add(content);
    }
    for (const ExcelRow& row : ExcelTextDatabaseLoader(Tables::kEggBankMystery))
        S().MysteryEggLoots.Add(ReadRow<ZoEggBankMysteryEggLootData>(row));
}

int ZoEggBankItemDropManager::GetSpawnedEggCount(ZoEggBankItemDropEvent event) {
    Map<int, float> counts;
    float remainder = 1;
    for (const ZoEggBankItemDropChanceData& row : S().DropChances.Get(event)) {
        counts.GetOrAdd(row.Count) += row.Chance;
        remainder -= row.Chance;
    }
    if (remainder < 0)
        LogWarning(
            fmt::format("Check drop egg chances for event {}. It appears to be more then 100% in total",
                        EnumText(event)));
    else if (remainder > 0)
        counts.GetOrAdd(0) += remainder;
    return GlobalHelpers::RandomElementWeighted(counts);
}

List<std::string> ZoEggBankItemDropManager::TrySpawnEggBankItems(ZoEggBankItemDropEvent event) {
    List<std::string> eggs;
    for (int left = GetSpawnedEggCount(event); left > 0; --left)
        eggs.Add(ZoEggBankItemDefinition::InitialEgg);
    return eggs;
}

void ZoEggBankItemDropManager::DropEggs(ZoEggBankItemDropEvent event, Vector2 place, CreateReason reason) {
    if (!ZoEggBankManager::IsFeatureActive()) return;
    for (const std::string& egg : TrySpawnEggBankItems(event)) {
        if (auto dropped = DrawnObject::CreateAtPointAndSwoopToFreeCell(egg, place, reason))
            AudioManager::PlayAt("JeweledEggAppears", dropped->GetNode());
        TomeTip::ShowGameTip(GameTipTypeID::Tip_EggBank);
    }
}

Ptr<const ZoEggBankEggContentData> ZoEggBankItemDropManager::GetEggContent(EggContentSlot slot) {
    const List<ZoEggBankEggContentData>* rows = S().EggContent.Find(slot);
    return rows ? Draw(*rows, &ZoEggBankEggContentData::Chance) : nullptr;
}

ZoEggBankMysteryEggLoot ZoEggBankItemDropManager::GetRandomMysteryEggLoot() {
    auto loot = Draw(S().MysteryEggLoots, &ZoEggBankMysteryEggLootData::weight);
    if (!loot) return {};
    return {loot->prefabId, RangeI{loot->minDrops, loot->maxDrops}.Random()};
}
