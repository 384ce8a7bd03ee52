#include "events/gacha/ZoGachaManager.h"

#include <algorithm>
#include <cmath>

#include "board/camera/CameraManager.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "engine/text/Format.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/ITimerService.h"
#include "fx/FloatingText.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/ModalDialogDefinition.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;

namespace {

/// Long ago if there was none, or if the player's clock was ahead then.
int64_t LastFreeGacha() {
    Ptr<SaveData_Event> saved = ZoEventManager::GetEventSaveDataForCurrentEvent();
    int64_t last = DateTime::FromFileTime(saved ? saved->m_timeOfLastFreeGacha : 0).ToUnixSeconds();
    return last <= ZoServices::Now() ? last : 0;
}
/// Until the next free one; negative if it is ready.
int64_t SecondsLeft() {
    return LastFreeGacha() + ZoGachaManager::k_gachaUnlockPeriod - ZoServices::Now();
}
}  // namespace

Ptr<const LiveEventGachaRO> ZoGachaManager::GetGachaDefinition() {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    return event && event->Record().GachaData ? &*event->Record().GachaData : nullptr;
}
Ptr<const LiveEventGachaTierRO> ZoGachaManager::GetTier(GachaLevel level) {
    auto gacha = GetGachaDefinition();
    return gacha ? gacha->GachaTierMap.Find(k_keys[int(level)]) : nullptr;
}

// ---- New ones ----

void ZoGachaManager::NoteOpened(const ZoEventDefinition& event) {
    ZoServices::GetDB().SetString(k_newVaults, event.GetID(), true);
}
void ZoGachaManager::NoteSeen() {
    ZoServices::GetDB().Remove(k_newVaults);
}
Shared<ModalDialogDefinition> ZoGachaManager::DueVaults() {
    bool areNew = ZoEventManager::IsEventPlayed() &&
                  ZoServices::GetDB().GetString(k_newVaults) == ZoEventManager::S().eventDefinition->GetID();
    return areNew ? ModalDialogDefinition::Create("ModalGachaShop") : nullptr;
}

// ---- The free one ----

bool ZoGachaManager::IsGachaFree() {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    return event && LastFreeGacha() <= event->Record().EndDateTimestamp && SecondsLeft() < 0;
}

std::string ZoGachaManager::GetGachaCountdownText() {
    int64_t remaining = SecondsLeft();
    return remaining < 0 ? Texts::Event_Gacha_Free_Label()
                         : Format(Texts::Event_Gacha_Free_In(), TimeSpans::Format(double(remaining)));
}

// ---- Buying one ----

Task<> ZoGachaManager::TryPurchaseGacha(GachaLevel level) {
    Ptr<const LiveEventGachaTierRO> tier = GetTier(level);
    Ptr<MatchObjectDefinition> chest = tier ? MatchObjectDefinition::Find(tier->PrefabName) : nullptr;
    if (!chest) co_return;
    Shared<ZoEventDefinition> event = ZoEventManager::S().eventDefinition;  // keeps the tier alive
    bool isFree = level == GachaLevel::Small && IsGachaFree();
    if (!isFree && co_await PurchasePresets::AskForGems(chest, tier->Cost) != PurchasePresets::Answer::Yes)
        co_return;
    if (event != ZoEventManager::S().eventDefinition) co_return;  // the player has left
    Ptr<SaveData_Event> saved = ZoEventManager::GetEventSaveDataForCurrentEvent();
    isFree = saved && level == GachaLevel::Small && IsGachaFree();  // it may have become free in the meantime
    if (isFree) {
        saved->m_timeOfLastFreeGacha = ZoServices::GetTimerService().UtcNow().ToFileTime();
    } else if (!Currencies::CanAfford(CurrencyID::Premium, tier->Cost)) {
        Currencies::ShowNotEnoughPremiumCurrency();
        co_return;
    }
    Give(*tier, isFree ? 0 : tier->Cost);
}

/// The chest, its price and the time of a free one are all in one save.
void ZoGachaManager::Give(const LiveEventGachaTierRO& tier, int cost) {
    auto loot = Make<LootBundle>();
    const auto& currency = ZoEventManager::S().eventDefinition->Record().CurrencyToPrefabNameDict;
    int points = GlobalHelpers::RandomInt(tier.MinResource, tier.MaxResource);
    for (const std::string& name : Currencies::GetCurrencyRewards(currency, points)) loot->AddLoot(name);
    for (int draws = GlobalHelpers::RandomInt(tier.MinRewards, tier.MaxRewards); draws > 0; --draws) {
        LiveEventGachaEntryRO entry = GetRewardsFromGachaEntries(tier.Items);
        if (entry.Quantity > 0) loot->AddLoot(entry.RewardId, entry.Quantity);
    }
    Ref<DrawnObject> chest = DrawnObject::Create(tier.PrefabName, CreateReason::EventGacha);
    if (!chest) return;
    chest->m_customLootBundle = loot;
    chest = Globals::JumpDropToFreeMetaCell_OrShoveIntoOrb(
        chest, true, {.particlesPrefab = "ParticleRoot_ShopBuyImpact", .shakeCameraVerticalImpact = true});
    ObjectAnim::PlayNewObjectAppear(chest);
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(tier.PrefabName);
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::BUY_GACHA,
                       {.definition = kind, .itemIID = int64_t(chest->Guid())});
    ZoSaveLoad::SavePlayerData();
    FloatingText::CreateInfoText("+" + kind->Name() + "!", InfoTextColorID::Green, chest,
                                 TextAppearLocationID::Right);
    AudioManager::Play("SFX_Moon_GachaHit");
    CameraManager::Instance()->SetFollowTarget(chest, true);
}

// ---- What is in them ----

LiveEventGachaEntryRO ZoGachaManager::GetRewardsFromGachaEntries(
    const std::vector<LiveEventGachaEntryRO>& entries) {
    int total = 0;
    for (const LiveEventGachaEntryRO& entry : entries) total += entry.Weight;
    int chosen = int(std::floor(GlobalHelpers::RandomFloat() * float(total))), sum = 0;
    for (const LiveEventGachaEntryRO& entry : entries) {
        sum += entry.Weight;
        if (sum >= chosen) return entry;
    }
    return {};
}

namespace {
/// What a chest gives if the event has no numbers for it: the result of its taps.
Ptr<OnTapBehaviorDefinition> TapsOf(const LiveEventGachaTierRO& tier) {
    Ptr<MatchObjectDefinition> chest = MatchObjectDefinition::Find(tier.PrefabName);
    return chest ? chest->TapBehavior.get() : nullptr;
}
RangeI Times(RangeI a, RangeI b) {
    return {a.Min * b.Min, a.Max * b.Max};
}
RangeI Plus(RangeI a, RangeI b) {
    return {a.Min + b.Min, a.Max + b.Max};
}
int PointsFor(const MatchObjectDefinition& kind) {
    return ZoEventManager::GetActionRewardValue(GameActionTypeID::Activate, kind);
}
RangeI PointsOf(Ptr<MatchObjectDefinition> kind) {
    if (!kind) return {};
    int points = PointsFor(*kind);
    return Times(kind->NumTaps, {points, points});
}
RangeI PointsOf(const std::string& lootTable) {
    Ptr<LootTable> loot = lootTable.empty() ? nullptr : LootTable::GetLoot_CreateIfNecessary(lootTable);
    return loot ? PointsOf(MatchObjectDefinition::Find(loot->GetDefaultLootPrefab())) : RangeI();
}
int CategoryRank(const MatchObjectDefinition& kind) {
    return kind.IsAMonsterDef()                  ? 3
           : kind.HasCategory(CategoryID::Nests) ? 2
           : kind.HasCategory(CategoryID::Eggs)  ? 1
                                                 : 0;
}
}  // namespace

RangeI ZoGachaManager::GetRewardPoints(const LiveEventGachaTierRO& tier) {
    RangeI own{tier.MinResource, tier.MaxResource};
    Ptr<OnTapBehaviorDefinition> taps = TapsOf(tier);
    if (!taps || (own.Min > 0 && own.Max > 0)) return own;
    RangeI loot = Plus(Times(PointsOf(taps->CreateOnTap), taps->CreationCount_Range),
                       Times(PointsOf(taps->BonusLoot), taps->BonusLootCount_Range));
    if (taps->BonusLootList)
        for (const ItemAmountPair& item : taps->BonusLootList->Items)
            loot = Plus(loot,
                        Times(PointsOf(MatchObjectDefinition::Find(item.ItemID)), {item.Count, item.Count}));
    return {own.Min > 0 ? own.Min : loot.Min, own.Max > 0 ? own.Max : loot.Max};
}

std::vector<std::string> ZoGachaManager::GetRewardPrefabNames(const LiveEventGachaTierRO& tier, int limit) {
    std::vector<std::string> names;
    for (const LiveEventGachaEntryRO& entry : tier.Items) names.push_back(entry.RewardId);
    Ptr<OnTapBehaviorDefinition> taps = TapsOf(tier);
    if (names.empty() && taps) {
        std::vector<Ptr<MatchObjectDefinition>> kinds;
        for (const std::string& name : taps->ScrapePrefabNames())
            if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
                kind && !PointsFor(*kind))
                kinds.push_back(kind);
        std::ranges::stable_sort(kinds, std::greater(), [](Ptr<MatchObjectDefinition> kind) {
            return std::pair(CategoryRank(*kind), kind->TakeHomeCost);
        });
        for (Ptr<MatchObjectDefinition> kind : kinds) names.push_back(kind->PrefabName);
    }
    if (names.size() > size_t(limit)) names.resize(size_t(limit));
    return names;
}
