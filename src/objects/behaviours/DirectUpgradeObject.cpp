#include "objects/behaviours/DirectUpgradeObject.h"

#include <fmt/format.h>

#include "board/grid/Board.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/GlobalHelpers.h"
#include "fx/motion/Tween.h"
#include "fx/sound/AudioManager.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "services/AnalyticsTypes.h"
#include "ui/popups/ModalDialogPlain.h"
#include "ui/popups/PopupManager.h"

void DirectUpgradeObject::Describe(Fields<DirectUpgradeObject>& fields) {
    fields.Add("direct", &DirectUpgradeObject::direct);
}
void DirectUpgradeObject::OnDestroy() {
    Destroy(m_directUpgradeUI);
}
int DirectUpgradeObject::Price() const {
    return int(GetComponent<DrawnObject>()->Strength());
}

// ---- The button ----

void DirectUpgradeObject::ToggleButton() {
    if (m_directUpgradeUI) {
        Destroy(m_directUpgradeUI);
        m_directUpgradeUI = nullptr;
        return;
    }
    auto object = GetComponent<DrawnObject>();
    m_directUpgradeUI = Board::CreateInWorldUI("NGUI_InWorld_DirectUpgrade", object->Position2D());
    if (!m_directUpgradeUI) return;
    SetText(m_directUpgradeUI->GetComponentInChildren<UiLabel>(true), std::to_string(Price()));
    auto follower = m_directUpgradeUI->AddComponent<Component_NGUI_InWorld_SyncDrawnObject>();
    follower->SetDrawnObject(object, {0, 1}, {this, &DirectUpgradeObject::OnUpgradeClicked});
}

void DirectUpgradeObject::OnUpgradeClicked() {
    if (isTempleUpgrading) return;
    Ptr<MatchObjectDefinition> kind = GetComponent<DrawnObject>()->Definition;
    Ptr<MatchObjectDefinition> next = kind->ChainObj ? kind->ChainObj->GetNextAfter(kind) : nullptr;
    if (!next || !next->SpawnDefinition) return;
    const SpawnBehaviorDefinition& spawns = *next->SpawnDefinition;
    Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(spawns.SpawnNearby);
    auto question = Make<UpgradeConfirmDefinition>();
    question->From = kind;
    question->To = next;
    question->Bonus = table ? MatchObjectDefinition::Find(table->GetDefaultLootPrefab()) : nullptr;
    question->BonusQuantity = spawns.SpawnCycleCharges * spawns.SpawnCountPerPulse.Min;
    question->Cost = Price();
    question->ConfirmCallback = {this, &DirectUpgradeObject::Confirmed};
    question->CancelCallback = {this, &DirectUpgradeObject::ToggleButton};
    PopupManager::Show(question);
}

// ---- The upgrade: paid when it is done ----

void DirectUpgradeObject::Confirmed() {
    if (!Currencies::CanAfford(CurrencyID::Premium, Price()))
        return Currencies::ShowNotEnoughPremiumCurrency();
    auto object = GetComponent<DrawnObject>();
    if (!direct) Globals::CreateFromPrefabAt("ParticleRoot_ChestUnlock", object->DrawnObjectPosition());
    AudioManager::PlayAt("SFX_SpeedUpBuild", GetNode());
    if (m_directUpgradeUI) ToggleButton();
    Upgrade(object->Definition->ChainObj->GetNextAfter(object->Definition)).Forget();
}

Task<> DirectUpgradeObject::Upgrade(Ptr<MatchObjectDefinition> next) {
    if (!direct) {
        isTempleUpgrading = true;
        co_await Delay(k_upgradeSeconds, Ref<Object>(this));
    }
    auto object = GetComponent<DrawnObject>();
    int price = Price();
    if (!next || !Currencies::CanAfford(CurrencyID::Premium, price)) co_return;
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
    fields.Require("FromItem", &T::FromItem)
        .Require("ToItem", &T::ToItem)
        .Require("BonusItem", &T::BonusItem);
    fields.Require("FromDescription", &T::FromDescription)
        .Require("ToDescription", &T::ToDescription)
        .Require("BonusDescription", &T::BonusDescription)
        .Require("UpgradeCostLabel", &T::UpgradeCostLabel);
}

void Component_NGUI_ModalUpgradeConfirm::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto question = definition.As<UpgradeConfirmDefinition>();
    if (!question) return;
    auto levelled = [](const MatchObjectDefinition& kind) {
        return kind.Name() + "\n(" +
               Format(Localization::Get("Script/ObjectLevelLabel_WithNumber"), kind.ItemLevel) + ")";
    };
    FromItem->ShowObject(question->From->PrefabName, false);
    ToItem->ShowObject(question->To->PrefabName, false);
    BonusItem->ShowObject(question->Bonus ? question->Bonus->PrefabName : std::string(), false);
    SetText(FromDescription, levelled(*question->From));
    SetText(ToDescription, levelled(*question->To));
    SetText(BonusDescription,
            question->Bonus ? fmt::format("{} x{}", question->Bonus->Name(), question->BonusQuantity) : "");
    SetText(UpgradeCostLabel, GlobalHelpers::FormatWithCommas(question->Cost));
    UpgradeCostLabel->SetColor(
        Currencies::CanAfford(CurrencyID::Premium, question->Cost) ? Color{1, 1, 1, 1} : Color{1, 0, 0, 1});
}
