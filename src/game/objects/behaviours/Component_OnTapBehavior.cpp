#include "objects/behaviours/Component_OnTapBehavior.h"

#include <fmt/ranges.h>

#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Errors.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "fx/Flasher.h"
#include "fx/FloatingText.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "loot/LootListDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_Jackpot.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/TapsLeft_Visualizer.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "objects/merge/Rarity.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/ObjectRecords.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/TomeTip.h"

void Component_OnTapBehavior::Awake() {
    m_owner = GetComponent<DrawnObject>();
    m_behavior = m_owner->Definition->TapBehavior.get();
}

/// In points puzzles there is one thing that can be tapped.
bool Component_OnTapBehavior::IsSilent() const {
    return Game::InAnEventArea_Type2_ScorePuzzle() && m_owner->PrefabName != "ScorePuzzle_Generator";
}

// ---- Saving ----

void Component_OnTapBehavior::SetLootLeftCount(int count) {
    m_tapBehaviorSuccess = false;
    m_lootLeftToDrop = count;
}
void Component_OnTapBehavior::SavePart(SaveData_DrawnObject& record) const {
    record.TapBehaviorSuccess = m_tapBehaviorSuccess;
    record.TapLootLeftToDrop = m_tapBehaviorSuccess ? 0 : m_lootLeftToDrop;
}
void Component_OnTapBehavior::AddToLoaded(Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
    if (!record.TapBehaviorSuccess && object->Definition->TapBehavior)
        object->AddComponent<Component_OnTapBehavior>()->SetLootLeftCount(record.TapLootLeftToDrop);
}

// ---- A tap ----

void Component_OnTapBehavior::TapAlways(TapBehaviorInput input) {
    if (IsSilent()) return;
    for (const std::string& name : m_behavior->Event_CustomTapFunctionAlways)
        if (!m_owner || CustomCalls::Run(name, m_owner, {.input = input})) return;
}

void Component_OnTapBehavior::Tap(TapBehaviorInput input) {
    if (IsSilent()) return;
    bool owes = !std::exchange(m_tapBehaviorSuccess, true);
    bool isOpened = bool(CreateOnTap(input));
    if (isOpened) {
        if (!owes) m_lootLeftToDrop = CreationCount().Random();
        UsesLootOrb() ? DropLoot_UseLootOrbs() : DropLoot_NotInOrbs();
    }
    if (m_owner->OnTapAudioOverride)
        AudioManager::PlayAt(m_owner->OnTapAudioOverride, m_owner->GetNode());
    else if (!m_behavior->AudioClip.empty())
        AudioManager::PlayAt(m_behavior->AudioClip, m_owner->GetNode());
    if (!m_behavior->OnTapParticles.empty())
        Globals::CreateFromPrefabAt(m_behavior->OnTapParticles, m_owner->GetNode()->Position());
    if (m_behavior->Event_CustomTapFunction.empty())
        isOpened = true;
    else if (!OnTapBehaviorDefinition::Rejects(m_behavior->CustomTap_InvalidInput, input))
        isOpened |= CustomCalls::Run(m_behavior->Event_CustomTapFunction, m_owner, {.input = input});
    if (!m_owner) return;
    if (m_tapBehaviorSuccess && isOpened)  // and it didn't just show an offer
        GameActionHandler::RegisterAction(GameActionTypeID::Activate, m_owner, 1);
    if (m_owner->State() == MatchStateID::Death) return;  // the behaviour has already opened all of it
    if (m_tapBehaviorSuccess) {
        if (m_owner->m_tapsLeft >= 1) ObjectAnim::PlayTapBehaviorJitter(m_owner);
        TapsLeft_Visualizer::Refresh(m_owner);
        if (Ptr<const ::Rarity> rarity = m_owner->Definition->Rarity;
            rarity && rarity->Rareness != RarityID::Common)
            ZoAnalyticsHelper::SendUseEvent(Game::S().CurrentLevel->ID, m_owner->Definition,
                                            int64_t(m_owner->Guid()), Game::InAHomeArea());
    }
    CheckForDoneWithAllTaps();
}

// A land gives what its work yields.
namespace {
Ptr<const WorkDefinition> WorkOn(const DrawnObject& land) {
    return land.WorkBar ? &land.WorkBar->Work() : nullptr;
}
}  // namespace

RangeI Component_OnTapBehavior::CreationCount() const {
    Ptr<const WorkDefinition> work = WorkOn(*m_owner);
    return work && work->OnTapCreationCnt ? *work->OnTapCreationCnt : m_behavior->CreationCount_Range;
}
bool Component_OnTapBehavior::UsesLootOrb() const {
    Ptr<const WorkDefinition> work = WorkOn(*m_owner);
    return (work && work->OnTapUseLootOrb ? work->OnTapUseLootOrb : m_behavior->UseLootOrb).value_or(false);
}
Ptr<LootTable> Component_OnTapBehavior::CreateOnTap(TapBehaviorInput input) const {
    Ptr<const WorkDefinition> work = WorkOn(*m_owner);
    bool isOfWork = work && !work->CreateOnTap.empty();
    if (!isOfWork && OnTapBehaviorDefinition::Rejects(m_behavior->OnTap_InvalidInput, input)) return nullptr;
    return TapTable(*m_owner);
}
Ptr<LootTable> Component_OnTapBehavior::TapTable(const DrawnObject& owner) {
    LootTableName table;
    if (Ptr<const WorkDefinition> work = WorkOn(owner)) table = work->CreateOnTap;
    if (const auto& taps = owner.Definition->TapBehavior; taps && table.empty()) table = taps->CreateOnTap;
    return table.empty() ? nullptr : LootTable::GetLoot_CreateIfNecessary(table);
}

/// If the object carries loot, that is what it drops, whatever was drawn. A jackpot deals into it.
void Component_OnTapBehavior::SetDropCountToItemsLeftInCustomLootBundleIfAvailable() {
    auto jackpot = m_owner->GetComponent<Component_Jackpot>();
    if (!m_owner->HasCustomLoot() && jackpot)
        if (auto items = jackpot->Prob())
            for (const auto& [name, count] : *items) m_owner->CustomLootBundle()->AddLoot(name, count);
    if (m_owner->HasCustomLoot()) m_lootLeftToDrop = m_owner->m_customLootBundle->Count();
}

// ---- In bubbles ----

void Component_OnTapBehavior::DropLoot_UseLootOrbs() {
    constexpr RangeI lootOrbCapacity{1, 5};
    Ptr<LootTable> table = CreateOnTap(TapBehaviorInput::Default);
    SetDropCountToItemsLeftInCustomLootBundleIfAvailable();
    Ref<DrawnObject> orb;
    while (m_lootLeftToDrop >= 1) {
        int count = std::min(m_lootLeftToDrop, lootOrbCapacity.Random());
        bool isOwn = m_owner->HasCustomLoot();
        if (!isOwn && !table) break;
        orb = isOwn ? LootOrb::Create(*m_owner->m_customLootBundle, CreateReason::Default)
                    : LootOrb::Create(*table, count);
        m_lootLeftToDrop -= isOwn ? m_lootLeftToDrop : count;
        if (!orb) continue;
        orb->SetRootPosition(m_owner->Position2D());
        Globals::SwoopDropToFreeMetaCell(orb);
    }
    if (orb) AddBonusTo(orb);
    Flasher::FlashWhite(m_owner);
}

void Component_OnTapBehavior::AddBonusTo(Ref<DrawnObject> orb) const {
    // An empty orb fills itself later, unless it has got something by then.
    if (!orb->HasCustomLoot())
        return ReportFault("Expected loot orb to have custom loot bundle, but it didn't.");
    LootBundle& loot = *orb->CustomLootBundle();
    auto add = [&](const std::string& tableName, RangeI rolls) {
        if (Ptr<LootTable> table = Globals::TryGetLoot(tableName)) loot.AddLoot(*table, rolls.Random());
    };
    add(m_behavior->BonusLoot, m_behavior->BonusLootCount_Range);
    if (Globals::Chance(m_behavior->BonusLoot_2_Chance))
        add(m_behavior->BonusLoot_2, m_behavior->BonusLoot_2_CountRange);
    if (m_behavior->BonusLootList) loot.AddLoot(*m_behavior->BonusLootList);
}

// ---- Onto cells ----

void Component_OnTapBehavior::DropLoot_NotInOrbs() {
    Ptr<LootTable> table = CreateOnTap(TapBehaviorInput::Default);
    SetDropCountToItemsLeftInCustomLootBundleIfAvailable();
    bool isReward = m_owner->m_customLootBundle && m_owner->m_customLootBundle->IsLevelReward;
    List<std::string> names;
    for (; m_lootLeftToDrop > 0; --m_lootLeftToDrop) {
        if (TryDropOne(table.Get(), names)) continue;
        if (m_owner->HasCustomLoot()) m_owner->m_customLootBundle->TriggerChanged();
        m_tapBehaviorSuccess = false;
        m_owner->Deselect();
        RefundATap();
        break;
    }
    if (m_tapBehaviorSuccess) DropBonus(names);
    if (isReward && !names.IsEmpty())
        ZoAnalyticsHelper::SendRewardClaimEvent(fmt::format("{}", fmt::join(names.Items(), ",")), "claimed");
}

/// False if there is no room. A table may also give nothing.
bool Component_OnTapBehavior::TryDropOne(LootTable* table, List<std::string>& names) {
    if (m_owner->HasCustomLoot()) {
        Ref<DrawnObject> dropped = m_owner->m_customLootBundle->TryDrop_CheckFreeCells();
        if (!dropped) return false;
        DropDrawnObject(dropped);
        names.Add(dropped->PrefabName);
    } else if (table && table->IsNewLoot) {
        DropDraw(*table, names);
    } else if (std::string name = table ? table->DropPrefab() : ""; !name.empty()) {
        if (Board::Instance()->BoardTooFullFor(name) && !m_behavior->UseLootOrbWhenTooFull) return false;
        DropNew(name, CreateReason::TapItemDrop, names);
    }
    return true;
}

/// Drops everything from one draw of a loot group.
void Component_OnTapBehavior::DropDraw(LootTable& table, List<std::string>& names) {
    for (const std::string& name : table.GetAllLoots()) {
        try {
            DropNew(name, CreateReason::TapItemDropMultiple, names);
        } catch (const std::exception&) {
            ReportFault("生成掉落物品错误:" + name + " " + CurrentErrorText());
        }
    }
}

/// Puts it into a bubble if the board is full.
void Component_OnTapBehavior::DropNew(const std::string& name, CreateReason reason,
                                      List<std::string>& names) {
    bool isFull = Board::Instance()->BoardTooFullFor(name);
    Ref<DrawnObject> object = DrawnObject::Create(name, reason);
    if (!object) return;
    if (isFull) {
        object->SetRootPosition(m_owner->DrawnObjectPosition());
        Globals::SwoopDropToFreeMetaCell_OrShoveIntoOrb(object, true);
    } else {
        DropDrawnObject(object);
    }
    names.Add(name);
}

void Component_OnTapBehavior::DropBonus(List<std::string>& names) {
    auto drop = [&](const std::string& name, CreateReason reason) {
        if (name.empty()) return;
        Ref<DrawnObject> object =
            DrawnObject::CreateAtPointAndSwoopToFreeCell(name, m_owner->Position2D(), reason);
        if (object) TryAttachDropParticlesTo(object);
        names.Add(name);
    };
    auto roll = [&](const std::string& tableName, RangeI rolls, CreateReason reason) {
        Ptr<LootTable> table = Globals::TryGetLoot(tableName);
        for (int left = table ? rolls.Random() : 0; left > 0; --left) drop(table->DropPrefab(), reason);
    };
    roll(m_behavior->BonusLoot, m_behavior->BonusLootCount_Range, CreateReason::TapBonusLoot);
    if (Globals::Chance(m_behavior->BonusLoot_2_Chance))
        roll(m_behavior->BonusLoot_2, m_behavior->BonusLoot_2_CountRange, CreateReason::Default);
    if (m_behavior->BonusLootList)
        for (const ItemAmountPair& item : m_behavior->BonusLootList->Items)
            for (int left = item.Count; left > 0; --left) drop(item.ItemID, CreateReason::Default);
}

void Component_OnTapBehavior::Drop_Loot_CustomLootOnly() {
    while (m_owner->HasCustomLoot()) {
        LootBundle& loot = *m_owner->m_customLootBundle;
        Ref<DrawnObject> dropped = loot.TryDrop_CheckFreeCells();
        if (!dropped) dropped = LootOrb::Create(loot, CreateReason::Default);  // holds all that is left
        if (!dropped) break;
        Flasher::FlashWhite(m_owner);
        dropped->SetRootPosition(m_owner->DrawnObjectPosition());
        Globals::SwoopDropToFreeMetaCell(dropped);
    }
    m_owner->DestroyDrawnObject();
}

// ---- One thing ----

void Component_OnTapBehavior::TryAttachDropParticlesTo(Ref<DrawnObject> dropped) {
    auto isAny = [](const Ref<DrawnObject>& object, std::initializer_list<CategoryID> categories) {
        for (CategoryID category : categories)
            if (object->Definition->HasCategory(category)) return true;
        return false;
    };
    if (isAny(m_owner, {CategoryID::TreasureChests, CategoryID::LootOrbs}) &&
        isAny(dropped, {CategoryID::Eggs, CategoryID::Nests, CategoryID::Dragons}))
        dropped->AttachParticles("ParticleRoot_ShopBuyImpact", 1.5f);
}

void Component_OnTapBehavior::DropDrawnObject(Ref<DrawnObject> dropped) {
    TryAttachDropParticlesTo(dropped);
    Flasher::FlashWhite(m_owner);
    Vector2 start = dropped->Definition->SpawnAtSpawnersRoot ? m_owner->Position2D()
                                                             : Vector2(m_owner->DrawnObjectPosition());
    dropped->SetRootPosition(start);
    if (!m_owner->Definition->OnTapCreateRandomCell) return Globals::SwoopDropToFreeMetaCell(dropped);
    if (MetaCell place = Board::Instance()->GetRandomEmptyMetaCellWith1X1({}))
        Globals::SwoopDropToMetaCell(dropped, place, start);
    else
        Globals::CreateOrbFromObject(dropped);
}

// ---- Giving a tap back ----

void Component_OnTapBehavior::RefundATap() {
    if (m_owner->Definition->InfiniteTaps) return;
    FloatingText::CreateInfoText(Localization::Get("Script/Info_NotEnoughSpace"), InfoTextColorID::Red,
                                 m_owner);
    TomeTip::ShowGameTip(GameTipTypeID::Tip_LandFull);
    ++m_owner->m_tapsLeft;
    TapsLeft_Visualizer::Refresh(m_owner);
    m_owner->RefreshShrinkScaleFromTapOrHarvest();
}

void Component_OnTapBehavior::CheckForDoneWithAllTaps() {
    if (m_owner->HasTapsAvailable()) return;
    if (m_behavior->DieOnTap) {
        if (m_owner->bringHomeType > BringHomeType::Level)
            LoggerManager::Logger().Debug("[DieOnTap]戳破气泡:" + EnumText(m_owner->bringHomeType),
                                          LoggerManager::NetWorkEventID);
        m_owner->TrySetToSetToDying(DeathReasonID::Tapped);
    }
    Destroy(Ref<Component>(this));
}
