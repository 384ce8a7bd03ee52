// How others use an object: dragons reserve, harvest and carry it, and it flies to the interface.
#include <algorithm>

#include "board/grid/Board.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "engine/drawing/Renderer.h"
#include "fx/Flasher.h"
#include "level/GameActionHandler.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/WorkableOn.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/FCUtils.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "objects/merge/Rarity.h"
#include "sound/AudioManager.h"

using Level_ = AutonomyLevelID;

// ---- Reservations ----

bool DrawnObject::TryReserveForGeneralUse(Ref<DrawnObject> reserver) {
    if (!AvailableForGeneralUse()) return false;
    if (DEBUG::S().CheckErrors_ThisIsASlowOperation && m_users.Contains(reserver)) {
        ReportFault(reserver->ToString() + " reserves twice: " + ToString());
        return false;
    }
    m_users.Add(reserver);
    return true;
}

void DrawnObject::ReleaseFromUse(Ref<DrawnObject> user) {
    unselectableStatus = 0;
    unSelectable = false;
    if (!m_users.Remove(user) && DEBUG::S().CheckErrors_ThisIsASlowOperation)
        ReportFault(ToString() + " is released by an object that doesn't use it");
}

bool DrawnObject::Build_IsAvailable() const {
    return Constructible && Constructible->IsBuilding && !Constructible->Done && AvailableForGeneralUse();
}
bool DrawnObject::TryReserveForBuild(Ref<DrawnObject> reserver) {
    return Build_IsAvailable() && TryReserveForGeneralUse(reserver);
}

bool DrawnObject::TryReserveForFarm(Ref<DrawnObject> reserver) {
    if (!CanFarming()) return false;
    if (m_selected) Deselect();
    unselectableStatus = 1;
    unSelectable = true;
    m_users.Add(reserver);
    return true;
}

bool DrawnObject::HasActionsAvailable(Level_ level) const {
    return !_IsInactivation && ((Definition->DragonBreakable && AvailableForGeneralUse()) ||
                                Harvest_IsAvailable(level) || Build_IsAvailable());
}

// ---- Harvest ----

bool DrawnObject::Harvest_IsAvailable(Level_ level) const {
    if (!AvailableForGeneralUse() || Definition->HarvestLootName.empty()) return false;
    if (level == Level_::Autonomous &&
        ((Definition->HarvestRequiresDeadLand && Board::Instance()->DeadCells.IsEmpty()) ||
         (Definition->PreventHomeAutonomyHarvest && (Game::InAHomeArea() || Game::InAnEventArea()))))
        return false;
    if (level != Level_::Super && _superMode) return false;
    if (!HarvestSlotsAvailable(level) || (m_harvestTimeoutTimer && m_harvestTimeoutTimer->Going()))
        return false;
    if (!Definition->HarvestIsExhaustible()) return true;
    if (m_harvesters.IsEmpty() && m_harvestChargesLeft < 1) return false;
    return level == Level_::UserDirected || m_harvesters.Count() < m_harvestChargesLeft;
}

int DrawnObject::GetConcurrentHarvest() const {
    return _superMode ? _maxConcurrent : Definition->MaxConcurrentHarvesters;
}

bool DrawnObject::HarvestSlotsAvailable(Level_ level) const {
    if (m_harvesters.Count() < GetConcurrentHarvest()) return true;
    return level == Level_::UserDirected && m_harvesters.FindIndex([](const Ref<Monster>& each) {
        return each && each->AutonomyLevel == Level_::Autonomous;
    }) >= 0;
}

bool DrawnObject::TryReserveForHarvest(Ref<Monster> reserver, Level_ level) {
    if (!Harvest_IsAvailable(level)) return false;
    Remember(reserver, level);
    return m_harvesters.Contains(reserver) && TryReserveForGeneralUse(reserver);
}

void DrawnObject::Remember(Ref<Monster> harvester, Level_ level) {
    if (m_harvesters.Count() < GetConcurrentHarvest()) return m_harvesters.Add(harvester);
    if (level != Level_::UserDirected)
        return ReportFault(
            "Trying to add harvester to reservation list m_harvesters, but it's full and this monster is "
            "autonomous so can't kick any others out : " +
            harvester->ToString() + ", for object " + ToString());
    for (const Ref<Monster>& other : List(m_harvesters))  // once idle, it leaves the list
        if (other && other->AutonomyLevel == Level_::Autonomous && other->SetToIdleIfInterruptible(false))
            return m_harvesters.Add(harvester);
    ReportFault(
        "Trying to add harvester to reservation list m_harvesters, but it's full of all user-directed "
        "monsters." +
        Definition->PrefabName);
}

void DrawnObject::ReleaseFromHarvestReservation(Ref<Monster> harvester) {
    m_harvesters.Remove(harvester);
    ReleaseFromUse(harvester);
}

int DrawnObject::GetSuperActionCnt() const {
    int count = 0;
    for (const Ref<Monster>& each : m_harvesters) count += each && each->AutonomyLevel == Level_::Super;
    return count;
}
bool DrawnObject::HasHarvestCharges() const {
    bool rests = m_harvestTimeoutTimer && m_harvestTimeoutTimer->Going();
    return (!Definition->HarvestIsExhaustible() && !rests) || m_harvestChargesLeft > m_harvesters.Count();
}

void DrawnObject::SetSuperMode(bool enabled, int concurrent, int harvestTime) {
    _superMode = enabled;
    _maxConcurrent = concurrent;
    _superHarvestTime = harvestTime;
}

float DrawnObject::GetHarvestTime() const {
    if (!_superMode) return Definition->HarvestSeconds;
    const TableValues& values = TableValues::Get();
    switch (Definition->Rarity ? Definition->Rarity->Rareness : RarityID::Mythical) {
        case RarityID::Common: return float(values.MagicHarvestCommon);
        case RarityID::Uncommon: return float(values.MagicHarvestUncommon);
        case RarityID::Rare: return float(values.MagicHarvestRare);
        case RarityID::Epic: return float(values.MagicHarvestEpic);
        case RarityID::Legendary: return float(values.MagicHarvestLegendary);
        default: return float(values.MagicHarvestMythical);
    }
}

Ref<DrawnObject> DrawnObject::Harvest() {
    GameActionHandler::RegisterAction(GameActionTypeID::HarvestFrom, this, 1);
    Ptr<LootTable> table = Definition->HarvestLoot();
    Ref<DrawnObject> loot = table ? table->Drop(CreateReason::Harvest) : nullptr;
    if (Definition->HarvestTimeoutSeconds > 0) {
        if (!m_harvestTimeoutTimer) m_harvestTimeoutTimer.emplace(Definition->HarvestTimeoutSeconds);
        m_harvestTimeoutTimer->Reset();
        WakeUp();
    }
    if (Definition->HarvestIsExhaustible()) {
        --m_harvestChargesLeft;
        RefreshShrinkScaleFromTapOrHarvest();
        if (m_harvestChargesLeft < 1) HarvestExhausted();
    }
    return loot;
}
void DrawnObject::HarvestExhausted() {
    TrySetToSetToDying(DeathReasonID::HarvestedAway);
}

// ---- What work looks like ----

void DrawnObject::TweenRotateByOnCompleteCallback(std::string_view animationName) {
    m_tweenRotateThrottle = 1 - m_tweenRotateThrottle;
    Ref<Being> being = AsBeing();
    if (m_tweenRotateThrottle == 1 && animationName == "Harvest_MonsterAnim" && being &&
        being->ActionTarget())
        being->ActionTarget()->ActivateHarvestVFX();
}
void DrawnObject::TweenBuildOnUpdateCallback(std::string_view animationName) {
    m_tweenBuildVFXThrottle = 1 - m_tweenBuildVFXThrottle;
    Ref<Being> being = AsBeing();
    if (m_tweenBuildVFXThrottle == 0 && animationName == "Build_MonsterAnim" && being &&
        being->ActionTarget())
        being->ActionTarget()->ActivateBuildVFX();
}

namespace {
/// Right in front of the object.
void ShowWork(const DrawnObject& object, const char* particles, const char* sound) {
    Globals::CreateFromPrefabAt(particles, {object.Position2D(), object.Z() - 0.5f});
    AudioManager::PlayAt(sound, object.m_root);
}
}  // namespace

void DrawnObject::ActivateHarvestVFX() {
    ShowWork(*this, "ParticleRoot_HarvestActivity", "SFX_Bundle_HarvestSwoop");
}
void DrawnObject::ActivateBuildVFX() {
    ShowWork(*this, "ParticleRoot_BuildActivity", "SFX_Bundle_BuildSwoop");
    Flasher::NudgeHue(this, false);
}

// ---- Carried ----

namespace {
void DrawWith(const Ref<Node>& root, int sortingLayer) {
    for (const Ref<Renderer>& each : root->GetComponentsInChildren<Renderer>(true))
        each->SetSortingLayer(sortingLayer);
}
}  // namespace

/// Where it hangs below its carrier.
float DrawnObject::TopOf(const DrawnObject& carrier) const {
    if (carrier.m_top && m_bottom) return carrier.m_top->Position().y - (m_bottom->Position().y - Y());
    float above = m_localPositionAnimTarget ? m_localPositionAnimTarget->LocalPosition().y : 0;
    return carrier.DrawnBounds().max.y - above * k_CarryObjectSize;
}

void DrawnObject::YouAreBeingCarried(Ref<DrawnObject> carrier) {
    SetMatchState(MatchStateID::BeingCarried);
    if (m_metaCell) VacateMetaCell();
    Globals::SetLocalScaleToXOnLargestSide(GetNode(), k_CarryObjectSize, true);
    if (Ref<::Renderer> renderer = carrier->Renderer()) DrawWith(m_root, renderer->SortingLayer());
    SetRootPosition({carrier->X(), TopOf(*carrier)});
    m_root->SetParent(carrier->m_localPositionAnimTarget);
    ObjectAnim::PlayNewObjectAppear(this, false);
}

void DrawnObject::BeDroppedFromCarry(const MetaCell& target) {
    m_root->SetParent(nullptr);
    m_root->SetLocalScale({1, 1, 1});
    if (RequiresCellPlacement()) {
        OccupyMetaCell(target);
        ObjectAnim::PlayDropFromCarry(this, m_metaCell.Center);
    } else {
        ObjectAnim::PlayDropFromCarry_ScaleUpOnly(this);
    }
    AudioManager::PlayAt("SFX_Bundle_DropFromCarryHitGround", m_root);
    SetMatchState(MatchStateID::Idle);
    DrawWith(m_root, m_originalSortingLayerID);
    TryAddTapArrow();
    if (!Definition->UniqueAppearSound.empty())
        AudioManager::PlayAt(Definition->UniqueAppearSound, GetNode());
}

void DrawnObject::YouAreGoingToBeDroppedIntoLootOrbFromCarry() {
    m_root->SetParent(nullptr);
    SetMatchState(MatchStateID::Idle);
}

// ---- Lists ----

Ref<DrawnObject> DrawnObject::GetClosest(const List<Ref<DrawnObject>>& objects) const {
    Ref<DrawnObject> closest;
    float shortest = 0;
    for (const Ref<DrawnObject>& each : objects) {
        float way = (each->Position2D() - Position2D()).Length();
        if (closest && way >= shortest) continue;
        closest = each;
        shortest = way;
    }
    return closest;
}

List<Ref<DrawnObject>> DrawnObject::GetCanBringHomeList() {
    std::vector<Ref<DrawnObject>> chosen;
    for (const Ref<DrawnObject>& object : GetAllDrawnObjects())
        if (object->CanBringHome()) chosen.push_back(object);
    std::ranges::stable_sort(chosen, [](const Ref<DrawnObject>& a, const Ref<DrawnObject>& b) {
        return Comparer_SortForTakeHomeFromLevel::Compare(*a, *b) < 0;
    });
    return List(std::move(chosen));
}
