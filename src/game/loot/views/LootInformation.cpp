#include "loot/views/LootInformation.h"

#include <fmt/ranges.h>

#include <tuple>
#include <utility>

#include "core/app/FablecrestAppConfig.h"
#include "engine/core/Map.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "fx/motion/Tween.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "loot/VictoryChestManager.h"
#include "loot/eggbank/ZoEggBankItemDropManager.h"
#include "loot/views/PromisedThing.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "text/ScriptLocalization.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;

namespace {
std::string Joined(const std::vector<std::string>& lines) {
    return fmt::format("{}", fmt::join(lines, "\n"));
}
}  // namespace

std::string LootInformation::ChanceLine(double share, const MatchObjectDefinition& kind) {
    std::string level = kind.GetVisibleLevelTextShortParenthetical();
    return Format("{0:0.0}% {1}", share * 100, kind.Name()) + (level.empty() ? "" : " " + level);
}

void LootInformation::AddLootTable(LootTable& table, std::vector<std::string>& lines, float base) {
    float rest = 1;  // the share of rolls that reach this entry
    for (const LootItemChancePair& entry : table.GetAllLootPairs()) {
        float chance = entry.DropChanceModifiedByABTest();
        float share = base * rest * chance;
        rest *= 1 - chance;
        if (Ptr<LootTable> inner = entry.m_subLootTable()) {
            AddLootTable(*inner, lines, share);
        } else if (Ptr<MatchObjectDefinition> kind =
                       MatchObjectDefinition::Find(entry.m_objectDefinitionID)) {
            lines.push_back(ChanceLine(double(share), *kind));
        }
    }
}

std::string LootInformation::GetObjectLootInfo(const MatchObjectDefinition& kind) {
    if (!kind.TapBehavior) return {};
    const OnTapBehaviorDefinition& taps = *kind.TapBehavior;
    std::vector<std::string> lines;
    auto add = [&lines](const LootTableName& name, std::string caption) {
        if (name.empty()) return;
        lines.push_back(std::move(caption));
        if (Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(name)) AddLootTable(*table, lines, 1);
    };
    if (kind.NumTaps.Max > 1)
        lines.push_back(Format(Texts::LootDropRates_TapCount(), kind.NumTaps.ToReadableString()));
    if (taps.BonusLootList) {
        lines.push_back(Texts::LootDropRates_GuaranteedReward());
        for (const ItemAmountPair& item : taps.BonusLootList->Items)
            if (Ptr<MatchObjectDefinition> one = MatchObjectDefinition::Find(item.ItemID))
                lines.push_back(Format("{0} ({1}x)", one->Name(), item.Count));
    }
    add(taps.CreateOnTap,
        Format(Texts::LootDropRates_General_Body1(), taps.CreationCount_Range.ToReadableString()));
    add(taps.BonusLoot,
        Format(Texts::LootDropRates_General_Body1(), taps.BonusLootCount_Range.ToReadableString()));
    add(taps.BonusLoot_2, Format(Texts::LootDropRates_General_Body2(), taps.BonusLoot_2_Chance,
                                 taps.BonusLoot_2_CountRange.ToReadableString()));
    return Joined(lines);
}

std::string LootInformation::GetMysteryLootInfo(const std::vector<Surprise>& surprises) {
    std::vector<std::string> lines{Texts::LootDropRates_SharedMysteryItemBody()};
    float sum = 0;
    for (const Surprise& each : surprises) sum += float(each.weight);
    for (const Surprise& each : surprises)
        if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(each.prefabName); kind && sum > 0)
            lines.push_back(ChanceLine(double(float(each.weight) / sum), *kind) +
                            Format(" ({0}x)", each.count.ToReadableString()));
    return Joined(lines);
}

std::string LootInformation::GetEggBankMysteryItemLootInfo() {
    std::vector<Surprise> surprises;
    for (const ZoEggBankMysteryEggLootData& row : ZoEggBankItemDropManager::S().MysteryEggLoots)
        surprises.push_back({row.prefabId, row.weight, {row.minDrops, row.maxDrops}});
    return GetMysteryLootInfo(surprises);
}

// ---- The button ----

void Component_NGUI_LootInfoButton::Describe(Fields<Component_NGUI_LootInfoButton>& fields) {
    fields.Add<&Component_NGUI_LootInfoButton::Type>();
    fields.Handler<&Component_NGUI_LootInfoButton::ShowLootInfo>();
}
void Component_NGUI_LootInfoButton::Start() {
    if (!FablecrestAppConfig::LOOT_BOX_INFO_ENABLED()) Show(GetNode(), false);
}
void Component_NGUI_LootInfoButton::SetType(LootInfoType type, bool hasLoot,
                                            Callback<std::pair<std::string, std::string>()> explain) {
    Type = type;
    m_explain = std::move(explain);
    Show(GetNode(), hasLoot && FablecrestAppConfig::LOOT_BOX_INFO_ENABLED());
}
void Component_NGUI_LootInfoButton::SetObject(Ptr<MatchObjectDefinition> kind) {
    SetTexts(kind, kind ? LootInformation::GetObjectLootInfo(*kind) : "");
}
void Component_NGUI_LootInfoButton::SetTexts(Ptr<MatchObjectDefinition> kind, std::string body) {
    _header = kind ? kind->Name() : "";
    _body = std::move(body);
}
void Component_NGUI_LootInfoButton::SetData() {
    switch (Type) {
        case LootInfoType::VICTORY_CHEST_1:
        case LootInfoType::VICTORY_CHEST_2:
        case LootInfoType::VICTORY_CHEST_3: return SetObject(VictoryChestManager::At(int(Type)).Definition());
        case LootInfoType::GACHA_SMALL:
        case LootInfoType::GACHA_MEDIUM:
        case LootInfoType::GACHA_LARGE:
        case LootInfoType::GACHA_EXTRA_LARGE:
        case LootInfoType::ZOZI_MYSTERY_ITEM: std::tie(_header, _body) = m_explain(); return;
        case LootInfoType::EGG_BANK_MYSTERY_ITEM:
            return SetTexts(MatchObjectDefinition::Find("EggBankMystery"),
                            LootInformation::GetEggBankMysteryItemLootInfo());
        case LootInfoType::GENERIC: return;  // its screen has already explained it
    }
}
void Component_NGUI_LootInfoButton::ShowLootInfo() {
    SetData();
    PopupManager::Show(ModalGeneric1ButtonDefinition::CreateScrollable(_header, _body));
}

// ---- What waits in the camp ----

void Component_NGUI_ModalLevelLoot::Describe(Fields<Component_NGUI_ModalLevelLoot>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Body", &Component_NGUI_ModalLevelLoot::m_labelBody);
    fields.Require("Things", &Component_NGUI_ModalLevelLoot::m_things);
}
void Component_NGUI_ModalLevelLoot::Open() {
    PopupManager::Show("ModalLevelLoot");
}
void Component_NGUI_ModalLevelLoot::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    const SaveData_BringHome waiting = SaveLoad::LoadBringHomeData();
    Map<std::string, int> kinds;
    for (const SaveData_DrawnObject& object : waiting.m_drawnObjectsData)
        ++kinds.GetOrAdd(object.m_prefabName);
    for (const std::string& name : waiting.m_prefabs) ++kinds.GetOrAdd(name);
    SetText(m_labelBody, Format(Texts::Dialog_LevelLootInfo_Body(), waiting.Count()));
    FillRows<PromisedThing>(m_things, "ModalEventReward_Item", kinds,
                            [](PromisedThing& row, const auto& kind) { row.SetItem(kind.key, kind.value); });
}

void Component_NGUI_LevelLootWorldButton::Describe(Fields<Component_NGUI_LevelLootWorldButton>& fields) {
    fields.Add("Count", &Component_NGUI_LevelLootWorldButton::m_labelCount);
    fields.Handler<&Component_NGUI_LevelLootWorldButton::Event_Pressed>();
}
void Component_NGUI_LevelLootWorldButton::Start() {
    m_count = SaveLoad::LoadBringHomeData().Count();
    SaveLoad::S().ChangedBringHome.Add({this, &Component_NGUI_LevelLootWorldButton::Refresh});
    Refresh();
}
void Component_NGUI_LevelLootWorldButton::Refresh() {
    int count = SaveLoad::LoadBringHomeData().Count();
    SetText(m_labelCount, std::to_string(count));
    Show(GetNode(), count > 0);
    if (count > std::exchange(m_count, count))
        Tween::PunchScale(GetNode(), "PunchRewardChestIconCount", 0.5f);
}
void Component_NGUI_LevelLootWorldButton::Event_Pressed() {
    ZoAnalyticsHelper::SendUIEvent("HUD", "LootWorldButton");
    Component_NGUI_ModalLevelLoot::Open();
    WorldMap_UIEventHandler::Instance()->ShowWayToCamp();
}
