#include "loot/views/LootInformation.h"

#include <utility>

#include "data/FablecrestAppConfig.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "fx/motion/Tween.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "loot/VictoryChestManager.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/SaveLoad.h"
#include "services/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

namespace Texts = ScriptLocalization::Script;

void LootInformation::AddLootTable(LootTable& table, std::vector<std::string>& lines, float base) {
    float rest = 1;  // the share of the rolls that reach the entry
    for (const LootItemChancePair& entry : table.GetAllLootPairs()) {
        float chance = entry.DropChanceModifiedByABTest();
        float share = base * rest * chance;
        rest *= 1 - chance;
        if (Ptr<LootTable> inner = entry.m_subLootTable()) {
            AddLootTable(*inner, lines, share);
        } else if (Ptr<MatchObjectDefinition> kind =
                       MatchObjectDefinition::Find(entry.m_objectDefinitionID)) {
            lines.push_back(Format("{0:0.0}% {1} {2}", double(share) * 100, kind->Name(),
                                   kind->GetVisibleLevelTextShortParenthetical()));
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
    std::string text;
    for (const std::string& line : lines) text += (text.empty() ? "" : "\n") + line;
    return text;
}

// ---- The button ----

void Component_NGUI_LootInfoButton::Describe(Fields<Component_NGUI_LootInfoButton>& fields) {
    fields.Add<&Component_NGUI_LootInfoButton::Type>();
    fields.Handler<&Component_NGUI_LootInfoButton::ShowLootInfo>();
}
void Component_NGUI_LootInfoButton::Start() {
    if (!FablecrestAppConfig::LOOT_BOX_INFO_ENABLED) Show(GetNode(), false);
}
void Component_NGUI_LootInfoButton::SetObject(Ptr<MatchObjectDefinition> kind) {
    _header = kind ? kind->Name() : "";
    _body = kind ? LootInformation::GetObjectLootInfo(*kind) : "";
}
void Component_NGUI_LootInfoButton::SetData() {
    if (Type == LootInfoType::GENERIC) return;  // its screen said what it is about
    SetObject(VictoryChestManager::S().chestsInventory.at(size_t(Type)).Definition());
}
void Component_NGUI_LootInfoButton::ShowLootInfo() {
    SetData();
    PopupManager::Show(ModalGeneric1ButtonDefinition::CreateScrollable(_header, _body));
}

// ---- What waits in the camp ----

void Component_NGUI_LevelLootWorldButton::Describe(Fields<Component_NGUI_LevelLootWorldButton>& fields) {
    fields.Add("Count", &Component_NGUI_LevelLootWorldButton::m_labelCount);
    fields.Handler<&Component_NGUI_LevelLootWorldButton::Event_Pressed>();
}
void Component_NGUI_LevelLootWorldButton::Start() {
    m_count = SaveLoad::LoadBringHomeData().Count();
    VictoryChestManager::S().UpdatedChests.Add({this, &Component_NGUI_LevelLootWorldButton::Refresh});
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
    int count = SaveLoad::LoadBringHomeData().Count();
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
        ScriptLocalization::Get("Misc/LevelLoot_Title"), Format(Texts::Dialog_LevelLootInfo_Body(), count)));
}
