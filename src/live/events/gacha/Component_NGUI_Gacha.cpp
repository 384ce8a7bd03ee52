#include "events/gacha/Component_NGUI_Gacha.h"

#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "loot/views/LootInformation.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Ticket.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr int k_chances = 5;
void ShowThing(const Ref<UiSprite>& icon, const std::string& prefabName) {
    if (icon) icon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(prefabName));
}
}  // namespace

void Component_GachaTier::SetTier(GachaLevel level) {
    m_level = level;
    const LiveEventGachaTierRO& tier = *ZoGachaManager::GetTier(level);
    ShowThing(Chest, tier.PrefabName);
    Ptr<MatchObjectDefinition> chest = MatchObjectDefinition::Find(tier.PrefabName);
    SetText(Name, chest ? chest->Name() : "");
    RangeI points = ZoGachaManager::GetRewardPoints(tier);
    bool isSmall = level == GachaLevel::Small || level == GachaLevel::Medium;
    SetText(Points, points.Min == points.Max ? "+" + std::to_string(points.Min)
                    : isSmall                ? Format("{0}+", points.Min)
                                             : Format("{0}-{1}", points.Min, points.Max));
    SetSprite(ResourceIcon, ZoEventManager::S().eventDefinition->GetEventResourceIconSpriteName());
    std::vector<std::string> rewards = ZoGachaManager::GetRewardPrefabNames(tier, Rewards.Count());
    for (int i = 0; i < Rewards.Count(); ++i) {
        Show(Rewards[i], i < int(rewards.size()));
        if (i < int(rewards.size())) ShowThing(Rewards[i], rewards[size_t(i)]);
    }
    auto explain = [this] {
        auto tier = ZoGachaManager::GetTier(m_level);
        return std::pair(Name->Text(), tier ? LootInformation::GetGachaLootInfo(*tier) : "");
    };
    if (m_lootInfo)
        m_lootInfo->SetType(LootInfoType(int(LootInfoType::GACHA_SMALL) + int(level)), tier.Cost > 0,
                            {this, explain});
    Update();
}
void Component_GachaTier::Update() {
    auto tier = ZoGachaManager::GetTier(m_level);
    bool isFree = m_level == GachaLevel::Small && ZoGachaManager::IsGachaFree();
    TicketKind kind = isFree ? TicketKind::Green : TicketKind::Orange;
    if (m_ticket->Kind() != kind) m_ticket->SetKind(kind);
    Show(m_free, isFree);
    if (tier) SetText(Cost, isFree ? "0" : GlobalHelpers::FormatWithCommas(tier->Cost));
}
void Component_GachaTier::Buy() {
    PopupManager::HideCurrent();
    ZoGachaManager::TryPurchaseGacha(m_level).Forget();
}
void Component_GachaTier::Describe(Fields<Component_GachaTier>& fields) {
    using T = Component_GachaTier;
    fields.Require<&T::Chest>().Require<&T::Name>().Require<&T::Cost>();
    fields.Require<&T::Points>().Add<&T::ResourceIcon>().Add<&T::Rewards>();
    fields.Require("Ticket", &T::m_ticket).Require("Free", &T::m_free);
    fields.Add("LootInfo", &T::m_lootInfo).Handler<&T::Buy>();
}

void Component_NGUI_Gacha::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    if (!ZoGachaManager::GetGachaDefinition()) return;
    ZoGachaManager::NoteSeen();
    SetText(Title, Format(Texts::Thanksgiving_Event_Gacha_Title(),
                          ZoEventManager::S().eventDefinition->EventName()));
    SetText(ChanceLabel, Format(Texts::XChances(), k_chances));
    std::vector<GachaLevel> levels;
    for (int i = 0; i < ZoGachaManager::k_levels; ++i)
        if (ZoGachaManager::GetTier(GachaLevel(i))) levels.push_back(GachaLevel(i));
    auto largest = ZoGachaManager::GetTier(GachaLevel::ExtraLarge);
    Show(ChanceContainer, largest && !largest->Items.empty());
    FillRows<Component_GachaTier>(Tiers, "Gacha_Tier", levels,
                                  [](Component_GachaTier& row, GachaLevel level) { row.SetTier(level); });
}
void Component_NGUI_Gacha::Describe(Fields<Component_NGUI_Gacha>& fields) {
    using T = Component_NGUI_Gacha;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Title>().Require<&T::Tiers>();
    fields.Add<&T::ChanceLabel>().Add<&T::ChanceContainer>();
}

void Component_NGUI_GachaCountdown::Update() {
    SetText(Label, ZoGachaManager::GetGachaCountdownText());
}
void Component_NGUI_GachaCountdown::Describe(Fields<Component_NGUI_GachaCountdown>& fields) {
    fields.Require<&Component_NGUI_GachaCountdown::Label>();
}
void Component_NGUI_GachaFree::Update() {
    if (Game::S().GameState == GameStateID::InLevel) Show(Container, ZoGachaManager::IsGachaFree());
}
void Component_NGUI_GachaFree::Describe(Fields<Component_NGUI_GachaFree>& fields) {
    fields.Require<&Component_NGUI_GachaFree::Container>();
}
