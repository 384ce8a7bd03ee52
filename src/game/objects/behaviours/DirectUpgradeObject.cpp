#include "objects/behaviours/DirectUpgradeObject.h"

#include <fmt/format.h>

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/GlobalHelpers.h"
#include "fx/motion/Tween.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "ui/ModalDialogPlain.h"

void DirectUpgradeObject::Describe(Fields<DirectUpgradeObject>& fields) {
    fields.Add<&DirectUpgradeObject::direct>();
}
void DirectUpgradeObject::Start() {
    if (auto object = GetComponent<DrawnObject>())
        object->busyMode.Subscribe({this, [this](bool isBusy) {
                                        if (isBusy) HideButton();
                                    }});
}
int DirectUpgradeObject::Price() const {
    return int(GetComponent<DrawnObject>()->Strength());
}

// ---- The button ----

void DirectUpgradeObject::HideButton() {
    Destroy(m_directUpgradeUI);
    m_directUpgradeUI = nullptr;
}

void DirectUpgradeObject::ToggleButton() {
    constexpr float k_scale = 0.006f;
    auto object = GetComponent<DrawnObject>();
    if (!TapSwitchesPanels(object)) return;
    if (m_directUpgradeUI) return HideButton();
    m_directUpgradeUI = Board::CreateInWorldUI("NGUI_InWorld_DirectUpgrade", object->Position2D());
    if (!m_directUpgradeUI) return;
    m_directUpgradeUI->SetLocalScale({k_scale, k_scale, k_scale});
    m_directUpgradeUI->GetComponent<Component_NGUI_DirectUpgrade>()->Init(Price());
    auto settings = GetComponent<Component_NGUI_InWorld_Settings>();
    auto follower = m_directUpgradeUI->AddComponent<Component_NGUI_InWorld_SyncDrawnObject>();
    follower->SetDrawnObject(object, {0, settings ? settings->offsetY : 1},
                             {this, &DirectUpgradeObject::OnUpgradeClicked});
}

void Component_NGUI_DirectUpgrade::Init(int cost) {
    SetText(UpgradeCost, std::to_string(cost));
}
void Component_NGUI_DirectUpgrade::Describe(Fields<Component_NGUI_DirectUpgrade>& fields) {
    fields.Require<&Component_NGUI_DirectUpgrade::UpgradeCost>();
}

void DirectUpgradeObject::OnUpgradeClicked() {
    if (isTempleUpgrading) return;
    Ptr<MatchObjectDefinition> kind = GetComponent<DrawnObject>()->Definition;
    Ptr<MatchObjectDefinition> next = kind->ChainObj ? kind->ChainObj->GetNextAfter(kind) : nullptr;
    if (!next || !next->SpawnDefinition) return;
    const SpawnBehaviorDefinition& spawns = *next->SpawnDefinition;
    Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(spawns.SpawnNearby);
    if (!table) return;
    auto question = Make<UpgradeConfirmDefinition>();
    question->From = kind;
    question->To = next;
    question->Bonus = MatchObjectDefinition::Find(table->GetDefaultLootPrefab());
    question->BonusQuantity = std::max(spawns.SpawnCycleCharges, 1) * spawns.SpawnCountPerPulse.Min;
    question->Cost = Price();
    question->ConfirmCallback = {this, &DirectUpgradeObject::Confirmed};
    question->CancelCallback = {this, &DirectUpgradeObject::HideButton};
    GetComponent<DrawnObject>()->Deselect();  // so that the next tap offers it again
    PopupManager::Show(question);
}

// ---- The upgrade: paid when it completes ----

void DirectUpgradeObject::Confirmed() {
    if (!Currencies::CanAfford(CurrencyID::Premium, Price()))
        return Currencies::ShowNotEnoughPremiumCurrency();
    auto object = GetComponent<DrawnObject>();
    if (!direct) Globals::CreateFromPrefabAt("TempleFX", object->DrawnObjectPosition());
    AudioManager::PlayAt("SFX_TempleUpgrade", GetNode(), 1.3f);
    HideButton();
    Upgrade(object->Definition->ChainObj->GetNextAfter(object->Definition)).Forget();
}

Task<> DirectUpgradeObject::Upgrade(Ptr<MatchObjectDefinition> next) {
    if (!direct) {
        isTempleUpgrading = true;
        co_await Delay(k_upgradeSeconds, Ref<Object>(this));
        isTempleUpgrading = false;  // if the gems are gone by now, it can be tried again
    }
    auto object = GetComponent<DrawnObject>();
    int price = Price();
    bool hasGone = object->IsDying() || object->State() == MatchStateID::Matching;  // may be merged by now
    if (!next || hasGone || !Currencies::CanAfford(CurrencyID::Premium, price)) co_return;
    if (Game::S().IsChangingScenes) co_return;  // the board may already be saved without it
    Ptr<MatchObjectDefinition> old = object->Definition;
    Ref<DrawnObject> upgraded = object->DestroyAndReplaceWith(next, false);
    if (!upgraded) co_return;
    Currencies::Charge(CurrencyID::Premium, price, EnumEconSpendType::UPGRADE_ZEN_TEMPLE,
                       {.definition = old});
    Globals::CreateFromPrefabAt("ParticleRoot_OpenChest2", upgraded->DrawnObjectPosition());
    Globals::CreateFromPrefabAt("ParticleRoot_EarthImpact", upgraded->DrawnObjectPosition());
    AudioManager::PlayAt("SFX_StarImpact", upgraded->GetNode());
    Tween::ShakeCamera_VerticalImpact();
}

// ---- The question ----

void Component_NGUI_ModalUpgradeConfirm::Describe(Fields<Component_NGUI_ModalUpgradeConfirm>& fields) {
    using T = Component_NGUI_ModalUpgradeConfirm;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::FromItem>().Require<&T::ToItem>().Require<&T::BonusItem>();
    fields.Require<&T::FromDescription>()
        .Require<&T::ToDescription>()
        .Require<&T::BonusDescription>()
        .Require<&T::UpgradeCostLabel>();
}

void Component_NGUI_ModalUpgradeConfirm::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto question = definition.As<UpgradeConfirmDefinition>();
    if (!question) return;
    auto levelled = [](const MatchObjectDefinition& kind) {
        return kind.Name() + "\n(" +
               Format(Localization::Get("Script/ObjectLevelLabel_WithNumber"), kind.ItemLevel) + ")";
    };
    auto show = [](const Ref<Component_NGUI_DrawnObjectIcon>& icon, Ptr<MatchObjectDefinition> kind) {
        if (kind)
            DrawnObject::CreateIcon_ForNGUI(kind->PrefabName,
                                            {.container = icon, .anchorToBottomOfBounds = true});
        else
            icon->CleanDrawn();
    };
    show(FromItem, question->From);
    show(ToItem, question->To);
    show(BonusItem, question->Bonus);
    SetText(FromDescription, levelled(*question->From));
    SetText(ToDescription, levelled(*question->To));
    SetText(BonusDescription,
            question->Bonus ? fmt::format("{} x{}", question->Bonus->Name(), question->BonusQuantity) : "");
    SetText(UpgradeCostLabel, GlobalHelpers::FormatWithCommas(question->Cost));
    UpgradeCostLabel->SetColor(
        Currencies::CanAfford(CurrencyID::Premium, question->Cost) ? Color{1, 1, 1, 1} : Color{1, 0, 0, 1});
}
