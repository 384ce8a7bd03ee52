// What an object gets from its definition and origin: dragon power, points, bonuses, signs and taps.
#include <fmt/format.h>

#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "fx/FloatingText.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_ObjectLabel.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/TapsLeft_Visualizer.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

// ---- Dragon power ----

bool DrawnObject::ShouldCountDragonPower() const {
    return HasSavablePosition() && Definition->HasDragonPower();
}

void DrawnObject::TryTrackNewDragonPower() {
    if (m_dragonPowerTalliedThisLoad) return;
    m_dragonPowerTalliedThisLoad = true;
    if (!ShouldCountDragonPower()) return;
    AddDragonPower(Definition->DragonPower);
    GoalManager::DragonPowerChanged();
    if (LoadedFromSave || !Game::InAHomeArea()) return;
    Track::Tell("DragonPowerIncreased", Definition->PrefabName, Here().TotalDragonPower);
    ThrowDragonPowerFloatingText();
}

void DrawnObject::ThrowDragonPowerFloatingText() {
    if (S().DragonPowerHeadlineStyle == DragonPowerHeadlineStyleID::SpecificToEveryDragon)
        Globals::WaitThenDo(4, {this, [this] { FloatingText::CreateDragonPowerUp(this); }}, true);
}

void DrawnObject::ReduceDragonPower() {
    if (!ShouldCountDragonPower() || !m_dragonPowerTalliedThisLoad) return;
    AddDragonPower(-Definition->DragonPower);
    GoalManager::DragonPowerChanged();
}

namespace {
bool IsCampLoaded() {
    return Game::InAHomeArea() && Game::S().GameState != GameStateID::LoadingLevel;
}
}  // namespace

void DrawnObject::AddDragonPower(int amount) {
    int before = Here().TotalDragonPower;
    Here().TotalDragonPower += amount;
    if (IsCampLoaded()) GameEventDragonPowerChanged::Fire(before, Here().TotalDragonPower);
}

int DrawnObject::GetCampDragonPower(bool preferTotal) {
    int power = Here().TotalDragonPower;
    return IsCampLoaded() && (preferTotal || power > 0) ? power
                                                        : LevelDataManager::SavedCampStats().m_dragonPower;
}

// ---- When it is made ----

void DrawnObject::Init_TrySatisfyGoals() {
    if (_matchState == MatchStateID::Keyhole) return;
    Ref<Monster> dragon = AsMonster();
    if (IsNew() || ReloadFromSavedOldVersion || (dragon && dragon->JustSummoned())) {
        if (!CreatedDuringFreshMapLoad) {
            bool wasUnknown = Definition->m_discoveryState == DiscoveryItemStateID::Undiscovered;
            GameActionHandler::RegisterAction(GameActionTypeID::Create, this, 1);
            Menu_ItemsDiscovered::TryItemDiscovered(this);
            if (wasUnknown && !Definition->IsFog &&
                Definition->m_discoveryState == DiscoveryItemStateID::JustDiscoveredAndUnlockable)
                ZoAnalyticsHelper::SendDiscoverEvent(CurrentLevel()->ID, Definition, m_guid);
            if (Definition->TrackCreationInHomeLevels && Game::InAHomeArea())
                Track::ObjectCreated(CurrentLevel()->ID, this, GetObjectCountOfType(Definition));
        }
        GoalManager::HaveObjects(this);
    } else if (DroppedFromInstanceLoot) {
        GoalManager::HaveObjects(this);
    }
}

void DrawnObject::TryGiveCreationPoints() {
    constexpr float k_additionalMultiplierPerChainDepthForCreationPoints = 0.8f;
    constexpr float k_chanceForBonusPointsOnMatch = 0.05f, k_chanceIncreasePerChainDepth = 0.25f;
    if (!CreatedByMatch || Definition->CreationScore < 1) return;
    int score = Definition->CreationScore;
    float more = float(ChainReactionDepth - 1) * k_additionalMultiplierPerChainDepthForCreationPoints;
    int points = score + ToInt(more * float(score));
    FloatingText::CreateObjectMatchedPointsText(points, this);
    CurrentLevel()->UpdatePointsCount(points);
    float chance = float(ChainReactionDepth) * k_chanceIncreasePerChainDepth + k_chanceForBonusPointsOnMatch;
    if (Globals::Chance(chance)) DropBonusPoints();
}

void DrawnObject::DropBonusPoints() {
    const TableValues& values = TableValues::Get();
    bool isAllowed =
        Game::InAHomeArea() ? values.DropBonusPoints_InHomeLevels : values.DropBonusPoints_InAwayLevels;
    Ptr<LootTable> table = Definition->ChainBonusLootTable();
    if (isAllowed && table && !Game::InAnEventArea() &&
        LevelDataManager::TotalStarsEarned() >= values.DropBonusPoints_MinStars)
        CreateAtPointAndSwoopToFreeCell(table->DropPrefab(), DrawnObjectPosition(), CreateReason::Default);
}

/// Long chains give life for dead land, in one orb.
void DrawnObject::TryCreateChainBonusEssence() {
    int depth = ChainReactionDepth;
    if (depth < 2 || !WasTheMasterMatchOutput || !CreatedByMatch || Game::InAnEventArea_Type2_ScorePuzzle() ||
        Board::Instance()->DeadCells.IsEmpty())
        return;
    std::string particle = depth < 4 ? "Life_Particle_1_Root" : "Life_Particle_2_Root";
    RangeI counts = depth == 2   ? RangeI{2, 5}
                    : depth == 3 ? RangeI{6, 9}
                    : depth == 4 ? RangeI{1, 1}
                                 : RangeI{2, 3};
    Ref<DrawnObject> orb = LootOrb::Create(particle, CreateReason::Default);
    if (!orb) return ReportFault("Null Loot Orb Component in TryCreateChainBonusEssence()");
    orb->SetRootPosition(Position2D());
    orb->SetLabel("Script/ComboBonus");
    for (int left = counts.Random() - 1; left > 0; --left) LootOrb::AddTreasure(orb, particle);
    Globals::SwoopDropToFreeMetaCell(orb);
}

/// Adds particles and a sound to the thing that wins the level.
void DrawnObject::TryAddWinObjectParticles() {
    if (Definition->PrefabName != CurrentLevel()->Data.LevelCompletionPrefabNeeded ||
        HasCategory(CategoryID::AlreadyHasWinParticles))
        return;
    if (Ref<Node> particles = Globals::CreateFromPrefabAt("ParticleRoot_WinObject", DrawnObjectPosition()))
        particles->SetParent(m_root);
    AudioManager::Play("SFX_MakeWinMatch");
}

// ---- Signs ----

/// Above the object, in front of it.
Ref<Node> DrawnObject::AddSign(const char* prefabName, const char* what) {
    Vector3 scale = GetNode()->LocalScale();
    GetNode()->SetLocalScale(m_originalScale);  // it may still be small, as dragons carry it
    float top = Globals::GetTotalBounds(m_root, true).max.y - Y();
    GetNode()->SetLocalScale(scale);
    Ref<Node> sign = Globals::CreateFromPrefabAt(prefabName, DrawnCenter());
    if (!sign) {
        ReportFault(fmt::format("Tried to create {} on object: {} but it failed.", what, ToString()));
        return nullptr;
    }
    sign->SetParent(m_root);
    sign->SetLocalPosition({0, top, -2});
    return sign;
}

namespace {
/// A chest whose contents must be bought.
bool HasYetToBeBought(const DrawnObject& object) {
    const std::string& name = object.Definition->PrefabName;
    if (name.starts_with("TimedBundleChest_"))
        return !ShopSaveManager::HasPurchasedTimedBundleChest(LowerCase(name));
    return object.HasCategory(CategoryID::StarterBundle_1) && !ShopSaveManager::S().DidPurchaseStarterPack;
}
}  // namespace

void DrawnObject::TryAddLock() {
    if (m_lock || (!OnTapRequiresPayment() && !HasYetToBeBought(*this))) return;
    m_lock = Globals::CreateFromPrefabAt("Lock", DrawnCenter());
    if (!m_lock) return ReportFault("Tried to create lock on object: " + ToString() + " but it failed.");
    if (_matchState == MatchStateID::BeingCarried) {
        float share = GetNode()->LocalScale().x / m_restingScale.x;
        m_lock->SetLocalScale(Scaled(m_lock->LocalScale(), {share, share, 1}));
    }
    m_lock->SetParent(GetNode());
    m_lock->SetLocalPosition({0, m_lock->LocalPosition().y, -2});
}
void DrawnObject::TryRemoveLock(bool playEffects) {
    if (!m_lock) return;
    if (playEffects) {
        AudioManager::PlayAt("SFX_Unlock", GetNode());
        Globals::CreateFromPrefabAt("ParticleRoot_ChestUnlock", m_lock->Position());
    }
    Destroy(m_lock);
    m_lock = nullptr;
}

void DrawnObject::TryAddTapArrow(bool force) {
    if (m_tapArrow || Dead() || _matchState == MatchStateID::BeingCarried || !Definition->TapBehavior ||
        !HasTapsAvailable() || Game::InAnEventArea_Type2_ScorePuzzle())
        return;
    if (force || (Definition->ShowTapArrowBeforeFirstTap && !Definition->EverTapped))
        m_tapArrow = AddSign("TapArrow_Root", "tap arrow");
}
void DrawnObject::TryRemoveTapArrow() {
    Destroy(m_tapArrow);
    m_tapArrow = nullptr;
}
bool DrawnObject::TryAddDoubleTapArrow() {
    if (Dead() || _matchState == MatchStateID::BeingCarried) return false;
    Ref<Node> arrow = AddSign("DoubleTapArrow_Root", "tap arrow");
    if (!arrow) return false;
    TryRemoveTapArrow();
    m_tapArrow = arrow;
    return true;
}

void DrawnObject::SetLabel(std::string_view text) {
    if (text.empty()) {
        if (ObjectLabel) ObjectLabel->Remove();
        ObjectLabel = nullptr;
    } else if (ObjectLabel) {
        ObjectLabel->SetLabel(text);
    } else {
        ObjectLabel = Component_ObjectLabel::Create(this, text);
    }
}

// ---- Taps ----

bool DrawnObject::HasTapsAvailable() const {
    return m_tapsLeft >= 1 || Definition->InfiniteTaps;
}
bool DrawnObject::InRecharging() const {
    return m_tapsLeft < Definition->TapRechargeMax && m_tapRechargeTimer;
}

/// It shrinks to half its size as it is used up.
void DrawnObject::RefreshShrinkScaleFromTapOrHarvest() {
    bool shrinksOnTap = Definition->TapBehavior && Definition->TapBehavior->ShrinkOnTap;
    if (!HasSavablePosition() || _matchState == MatchStateID::BeingCarried ||
        !(Definition->ShrinkWithHarvest || shrinksOnTap))
        return;
    int left = 0, total = 0;
    if (Definition->ShrinkWithHarvest && m_startingHarvestCharges > 0) {
        left = m_harvestChargesLeft;
        total = m_startingHarvestCharges;
    }
    if (shrinksOnTap && m_startingTaps > 0) {
        left += m_tapsLeft;
        total += m_startingTaps;
    }
    if (m_startingHarvestCharges == 0 && m_startingTaps == 0)
        ReportFault("Requesting RefreshShrink due to harvest or tap, but " + ToString() +
                    " has no starting number of taps or harvest charges recorded.");
    if (total == 0 || left == m_lastHarvestTapChargeTotalForShrink) return;
    m_lastHarvestTapChargeTotalForShrink = left;
    float smallest = k_MIN_SHRINK_SCALE_FROM_TAP_AND_HARVEST;
    float share = smallest + float(left) / float(total) * smallest;
    m_restingScale = Scaled(m_originalScale, {share, share, 1});
    ObjectAnim::EaseBackToOriginalScale(this);
}

void DrawnObject::TriggerTapBehavior(TapBehaviorInput input) {
    if (IsBusy()) return ShowBusy();
    if (!Definition->TapBehavior || _IsInactivation) return;
    bool hadTaps = HasTapsAvailable();
    Definition->TapBehavior->ActivateTapBehavior(this, input);
    if (hadTaps) m_tapToSendDragonTimeStamp.emplace();
}

void DrawnObject::TryRechargeTap() {
    if (Definition->TapBehavior && Definition->TapBehavior->RechargesTaps != 0 &&
        m_tapsLeft < Definition->TapRechargeMax)
        BeginRechargeTap();
}
void DrawnObject::BeginRechargeTap() {
    const OnTapBehaviorDefinition& taps = *Definition->TapBehavior;
    if (!m_tapRechargeTimer) m_tapRechargeTimer.emplace(float(taps.RechargeTapEveryNSeconds));
    if (taps.UseRealTime)
        NextTapRechargeStamp =
            std::max(NextTapRechargeStamp, ZoServices::Now() + ToInt(m_tapRechargeTimer->TimeLeft()));
    WakeUp();
}
void DrawnObject::ContinueRechargeTap(float secondsLeft) {
    const OnTapBehaviorDefinition& taps = *Definition->TapBehavior;
    if (!m_tapRechargeTimer) m_tapRechargeTimer.emplace(float(taps.RechargeTapEveryNSeconds));
    m_tapRechargeTimer->TimeTravelTo(secondsLeft);
    if (taps.UseRealTime) NextTapRechargeStamp = ZoServices::Now() + ToInt(secondsLeft);
    WakeUp();
}

void DrawnObject::UpdateTapRecharge(float delta) {
    const OnTapBehaviorDefinition& taps = *Definition->TapBehavior;
    m_tapRechargeTimer->Update(delta);
    if (taps.UseRealTime) {  // which also passes while the game is paused
        float ahead = m_tapRechargeTimer->TimeLeft() - float(NextTapRechargeStamp - ZoServices::Now());
        m_tapRechargeTimer->AddTime(-std::max(ahead, 0.f));
    }
    if (!m_tapRechargeTimer->Done() || !TryReplenishTap()) return;
    m_tapRechargeTimer->Reset();
    if (InRecharging()) NextTapRechargeStamp += ToInt(taps.RechargeTapEveryNSeconds);
}

bool DrawnObject::TryReplenishTap() {
    if (m_tapsLeft >= Definition->TapRechargeMax) return true;
    if (Definition->TapBehavior->UseRealTime && ZoServices::Now() < NextTapRechargeStamp) {
        int64_t left = NextTapRechargeStamp - ZoServices::Now();
        LogError(fmt::format("{}:{}重新设置倒计时{}", ZoServices::Now(), NextTapRechargeStamp, left));
        m_tapRechargeTimer->TimeTravelTo(float(left));
        return false;
    }
    ++m_tapsLeft;
    TapsLeft_Visualizer::Refresh(this);
    TryAddTapArrow();
    RefreshShrinkScaleFromTapOrHarvest();
    return true;
}
