// What an object does from frame to frame, and what may be done with it in each state.
#include <fmt/format.h>
#include <utility>

#include "board/camera/CameraManager.h"
#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/CrashReports.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/merge/ChainMatchInfo.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/GuiManager.h"

namespace {
template <class State, class... States>
bool IsAnyOf(State state, States... states) {
    return ((state == states) || ...);
}

/// It is held, already being removed, or only drawn.
bool IsTaken(MatchStateID state) {
    using enum MatchStateID;
    return IsAnyOf(state, BeingCarried, ReservedForMatch, ReservedByEnemy, Matching, Dying, Death, Icon,
                   Keyhole, DrawOnly);
}
}  // namespace

void DrawnObject::SetMatchState(MatchStateID state) {
    _matchState = state;
    OnMatchStateChanged.CallEach("OnMatchStateChanged", state);
    WakeUp();
}
void DrawnObject::WakeUp() {
    if (FablecrestAppConfig::UPDATE_OPTIMISATION_ENABLED()) SetEnabled(true);
}
void DrawnObject::Sleep() {
    if (FablecrestAppConfig::UPDATE_OPTIMISATION_ENABLED()) SetEnabled(false);
}
bool DrawnObject::HasActiveTimers() const {
    if (_IsInactivation) return false;
    auto runs = [](const std::optional<Timer>& timer) { return timer && timer->Going(); };
    // A due automatic tap waits until nobody holds the object.
    return runs(m_deathTimer) || m_autoTapTimer || runs(m_harvestTimeoutTimer) ||
           (runs(m_tapRechargeTimer) && m_tapsLeft < Definition->TapRechargeMax);
}

// ---- The frame ----

void DrawnObject::Update() {
    if (!Game::InLevelOrHome() || Game::IsSimulationPaused()) return;
    switch (_matchState) {
        case MatchStateID::Idle: Update_AtRest(); break;
        case MatchStateID::SwoopingToCell: Update_SwoopToCell(); break;
        case MatchStateID::SwoopingToOffGridLocation: Update_SwoopToOffGridLocation(); break;
        case MatchStateID::PostSwoopStillSelected:
        case MatchStateID::Icon:
            if (!HasActiveTimers()) Sleep();
            break;
        case MatchStateID::Matching: Update_Matching(); break;
        case MatchStateID::FlyingToUI: Update_FlyingToUI(); break;
        case MatchStateID::Dying: UpdateDying(); break;
        case MatchStateID::Frozen:
            if (--_frozenTime <= 0) SetMatchState(MatchStateID::Idle);
            break;
        default: break;
    }
    if (HasSavablePosition()) UpdateLifetimeAndTimers();
}

void DrawnObject::LateUpdate() {
    if (!HasSavablePosition()) return;
    UpdateZ(false);
    LastPosition = RootPosition();
}

void DrawnObject::Update_AtRest() {
    if (Ref<DrawnObject> other = m_selected ? nullptr : std::exchange(m_wantedBy, nullptr)) {
        other->m_looksAgain = true;
        other->WakeUp();
        // Results of a merge look first: they continue the chain, which counts as a combo.
        if (ChainReactionDepth > 0 && other->Idle() && MayBeginMerge()) m_looksAgain = true;
    }
    if (!std::exchange(m_didFirstIdleUpdate, true)) {
        UpdateZ(true);
        TryChainReactionMatch();
    } else if (m_looksAgain && !m_selected) {
        TryFindAndTriggerAnyMerges();
        m_looksAgain = false;
    } else if (!HasActiveTimers()) {
        Sleep();
    }
}

/// The main result and the leftovers of a merge get one chance to merge again. Everything else waits for the
/// player.
void DrawnObject::TryChainReactionMatch() {
    if (std::exchange(m_checkedForChainReactions, true) || MatchChainOriginatorGuid == k_NO_GUID) return;
    bool mayGoOn = MasterCreatedByMatch || IsLeftoverFromMatch || m_looksAgain;
    if (!mayGoOn || !TryFindAndTriggerAnyMerges()) LeaveChain();
    m_looksAgain = false;
}

void DrawnObject::LeaveChain() {
    if (MatchChainOriginatorGuid == k_NO_GUID) return;
    if (Definition->Matchable())
        ChainMatchInfo::ObjectFailedToChain(this);
    else
        ChainMatchInfo::PingFromNonMatchableMatchOutput(this);
    ChainReactionDepth = 0;
}

bool DrawnObject::TryFindAndTriggerAnyMerges() {
    if (RequiresCellPlacement())
        CheckForMatchPartners();
    else
        CheckForMatchPartners_OffGrid();
    return TryActivateMatch();
}

// ---- Swoops ----

void DrawnObject::TrySwitchToSwooping() {
    if (IsAnyOf(_matchState, MatchStateID::Idle, MatchStateID::PostSwoopStillSelected))
        SetMatchState(MatchStateID::SwoopingToCell);
}

float DrawnObject::SwoopShare() {
    return Time::Delta() * 60 * k_SwoopDistanceRatioToCoverPer60thSecond;
}

void DrawnObject::Update_SwoopToCell() {
    if (!m_targetMetaCell) {
        ReportFault("Object " + GetNode()->Name() +
                    " is trying to run Update_SwoopToCell() with a null m_targetMetaCell.");
        return ObjectAnim::PlayHitBoundary(this);
    }
    Vector2 way = m_targetMetaCell.Center - Position2D(), step = way * SwoopShare();
    if (step.Length() + k_SwoopDistanceTolerance < way.Length()) return MoveRootPosition(step);
    TakeLatePartners();
    SwoopToCell_ForceComplete();
}

bool DrawnObject::SwoopToCell_IsCloseEnoughToForceComplete() const {
    return m_targetMetaCell &&
           (m_targetMetaCell.Center - Position2D()).Length() <= k_SwoopForceCompleteTolerance;
}

bool DrawnObject::TryOccupyTargetCell() {
    if (!m_targetMetaCell) return false;
    // If the land died under it, that is still its place.
    bool isThere = m_metaCell == m_targetMetaCell && !m_metaCell.IsOverlapObject(this);
    if (!isThere && !m_targetMetaCell.CanBeOccupiedBy(this)) return false;
    OccupyMetaCell(MetaCell(m_targetMetaCell));
    m_metaCell.UnhighlightAnyRedCells();  // the cell may have become free on the way
    return true;
}

void DrawnObject::SwoopToCell_ForceComplete() {
    if (!m_targetMetaCell) return;
    Vector2 center = m_targetMetaCell.Center;
    bool isPlaced = TryOccupyTargetCell() || (EnoughMatchPartners() && TryOverlapOccupyTargetCell());
    if (m_selected) {
        SetMatchState(MatchStateID::PostSwoopStillSelected);
    } else if (!isPlaced) {
        if (!TryOccupyTargetMetaCellByPushingOccupants()) InvalidPlacementDrop();
    } else {
        SetMatchState(MatchStateID::Idle);
        Ref<Cell> anchor = m_metaCell.Anchor();
        if (anchor->IsKeyhole) CloudDungeon::UnlockCloudDungeon(anchor->KeyedFogGroupId, true);
        TryActivateMatch();
    }
    SetRootPosition(center);
    m_userDirectedOnGridSwoop = false;
    UpdateZ(true);
}

void DrawnObject::Update_SwoopToOffGridLocation() {
    if (RequiresCellPlacement())
        ReportFault(
            "Calling Update_SwoopToOffGridLocation() on an object that requires cell placement. Is this "
            "okay?");
    Vector2 way = m_offGridSwoopTarget - Position2D(), step = way * SwoopShare();
    MoveRootPosition(step);
    if (step.Length() + k_SwoopDistanceTolerance < way.Length()) return;
    SetRootPosition(m_offGridSwoopTarget);
    SetMatchState(MatchStateID::Idle);
    if (m_userDirectedOffGridSwoop) {
        CheckForMatchPartners_OffGrid();
        TryActivateMatch();
        // A dragon acts on the target that it was sent to.
        if (Idle()) DroppedOnPotentialActionObject(GetDropTargetUnder(m_offGridSwoopTarget), true);
    }
    m_userDirectedOffGridSwoop = false;
}

void DrawnObject::Freeze(int frames) {
    _frozenTime = frames;
    SetMatchState(MatchStateID::Frozen);
}

bool DrawnObject::TryFlyToUIAtScreenLocation(Ref<Node> uiTarget, Callback<void()> hitUICallback) {
    if (IsTaken(_matchState)) return false;
    m_uiTarget = uiTarget;
    m_hitUICallback = std::move(hitUICallback);
    SetMatchState(MatchStateID::FlyingToUI);
    return true;
}

void DrawnObject::Update_FlyingToUI() {
    Vector2 way = Vector2(GuiManager::GetWorldPositionOfGUI(m_uiTarget)) - Vector2(DrawnObjectPosition());
    float speed = k_FlyToUISpeed_ScreenCoveredPerSecond *
                  CameraManager::Instance()->ScreenWidthHeightFactorInWorldCoords();
    Vector2 step = way.Normalized() * (speed * Time::Delta());
    if (way.Length() >= step.Length() && way.Length() > 1e-5f) return MoveRootPosition(step);
    if (m_hitUICallback)
        m_hitUICallback();
    else
        TrySetToSetToDying(DeathReasonID::ReachedTarget, true);
}

// ---- Merging ----

void DrawnObject::Update_Matching() {
    if (!IsMatchLeader()) return Update_Matching_MatchSlaveUpdate();
    // After a failure it stays and tries again in the next frame.
    try {
        if (!Definition) throw InvalidOperation("没有找到当前物体的定义信息");
        Update_Matching_CheckForFinaleReadiness();
    } catch (const std::exception& error) {
        std::string what = fmt::format("物品{}x{}合成发生错误", PrefabName, m_matchPartners.Count());
        CrashReports::Exception(std::current_exception(), what);
        LogError(fmt::format("{}:{},Stack:{}", what, error.what(), StackText()));
    }
}

// ---- Dying ----

bool DrawnObject::TrySetToSetToDying(DeathReasonID reason, bool instakill, float timeToShrink) {
    if (IsTaken(_matchState) || Game::S().IsChangingScenes) return false;
    SetMatchState(MatchStateID::Dying);
    if (Ref<Monster> dragon = AsMonster()) GameEventSuperAction::Fire(dragon, false);
    GameEventBeforeLeaveCamp::Listen({this, &DrawnObject::TriggerDeathLootTableAndKillMe});
    m_deathReason = reason;
    if (Here().s_dropTargetMostRecentTarget == this) HideDropTargetHighlightAndInfo();
    if (instakill) m_instakillOverride = true;
    if (instakill || Definition->InstaDeathOnDie) return true;
    m_deathTimer.emplace(timeToShrink);
    OnTriggerLifeCycle.CallEach("OnTriggerLifeCycle", DrawnObjectLifeCycle::EnterDie);
    ObjectAnim::PlayDieFromTimeout(this);
    return true;
}

void DrawnObject::UpdateDying() {
    if (!Definition->InstaDeathOnDie && !m_instakillOverride) {
        m_deathTimer->Update(Time::Delta());
        if (!m_deathTimer->Done()) return;
    }
    TriggerDeathLootTableAndKillMe();
}

void DrawnObject::TriggerDeathLootTableAndKillMe() {
    if (_matchState == MatchStateID::Dying) DoTriggerDeathLootTableAndKillMe();
    // No frame follows when the player leaves: the object would be saved alive, next to its own loot.
    if (_matchState == MatchStateID::Dying && Game::S().IsChangingScenes) DestroyDrawnObject();
}

void DrawnObject::UpdateLifetimeAndTimers() {
    if (IsTemporary || _IsInactivation || !Definition) return;
    float delta = Time::Delta();
    if (m_harvestTimeoutTimer) m_harvestTimeoutTimer->Update(delta);
    if (m_autoTapTimer) {
        m_autoTapTimer->Update(delta);
        if (m_autoTapTimer->Done() && Idle()) {
            TriggerTapBehavior(TapBehaviorInput::Default);
            if (HasTapsAvailable())
                m_autoTapTimer->Reset();
            else
                m_autoTapTimer.reset();
        }
    }
    if (InRecharging()) UpdateTapRecharge(delta);
    if (m_deathTimer && Definition->DiesAfterTimeout() && CanLoseLifetimeRightNow()) {
        m_deathTimer->Update(delta);
        if (m_deathTimer->Done()) TrySetToSetToDying(DeathReasonID::LifeTimedOut);
    }
}

// ---- Depth ----

float DrawnObject::GetProperZDepth() const {
    if (!m_root) return 0;
    if (_matchState != MatchStateID::BeingCarried) {
        float depth = Y() + (Definition ? Definition->ZPush : 0);
        // Purple fog is drawn behind things beside it.
        if (GetNode()->Name().find("Fog_Purple") != std::string::npos) depth += 0.5f;
        // A dragged object is in front of everything, even fog, until it has landed.
        constexpr float k_inFront = -1000;
        bool isMoved = MasterObjectMover::Instance().IsDragging(this) ||
                       (_matchState == MatchStateID::SwoopingToCell && m_userDirectedOnGridSwoop);
        return isMoved ? depth + k_inFront : depth;
    }
    Ref<Node> top = m_root->Parent();  // drawn with its carrier
    while (top && top->Parent()) top = top->Parent();
    return top ? top->Position().y : 0;
}

void DrawnObject::UpdateZ(bool force) {
    if (!m_root) return;
    Vector3 place = RootPosition();
    if (!force && !ForceUpdateZ) {
        if (place.x == LastPosition.x && place.y == LastPosition.y) return;
        if (Idle() && !m_selected && !AsBeing()) return;
    }
    m_root->SetPosition({place.x, place.y, GetProperZDepth()});
}

// ---- What may be done with it now ----

bool DrawnObject::CanLoseLifetimeRightNow() const {
    using M = MatchStateID;
    if (Dead() || IsAnyOf(_matchState, M::BeingCarried, M::Matching, M::FlyingToUI, M::Dying, M::Death,
                          M::Icon, M::Keyhole, M::DrawOnly))
        return false;
    return !Game::InAnEventArea_Type2_ScorePuzzle() || Definition->IsUIKindOfObject;
}
bool DrawnObject::CanDieFromTimeoutRightNow() const {
    using M = MatchStateID;
    return IsAnyOf(_matchState, M::Idle, M::SwoopingToCell, M::SwoopingToOffGridLocation,
                   M::PostSwoopStillSelected, M::ReservedForMatchRecheck, M::FlyingToUI, M::Farming,
                   M::Frozen);
}
bool DrawnObject::InTappableState() const {
    using M = MatchStateID;
    return !IsAnyOf(_matchState, M::BeingCarried, M::FlyingToUI, M::Dying, M::Death, M::Icon, M::DrawOnly);
}
bool DrawnObject::IsInAKillableState() const {
    using M = MatchStateID;
    return !IsAnyOf(_matchState, M::BeingCarried, M::ReservedForMatch, M::Matching, M::Death, M::Icon,
                    M::DrawOnly);
}
bool DrawnObject::IsInASelectableState() const {
    using M = MatchStateID;
    return Definition && Definition->Selectable && !unSelectable && !Dead() &&
           !IsAnyOf(_matchState, M::BeingCarried, M::ReservedForMatch, M::ReservedByEnemy, M::Matching,
                    M::FlyingToUI, M::Dying, M::Death, M::Icon, M::DrawOnly) &&
           !GetComponent<Component_KeyObject>();
}
bool DrawnObject::IsStuck() const {
    return m_metaCell && m_metaCell.Anchor()->IsSticky;
}
bool DrawnObject::IsInADraggableState() const {
    return Definition && Definition->Draggable && !IsLockMode && !IsStuck() && IsInASelectableState();
}
bool DrawnObject::IsInASellableState(bool ignoreSellable) const {
    using M = MatchStateID;
    return (ignoreSellable || Definition->GetIsSellable(Game::InAnEventArea())) &&
           !IsAnyOf(_matchState, M::BeingCarried, M::ReservedForMatch, M::Matching, M::Dying, M::Death,
                    M::Icon, M::DrawOnly) &&
           !Game::InAnEventArea_Type2_ScorePuzzle() && m_root && m_root->IsActiveSelf();
}
bool DrawnObject::CanBringHome() const {
    bool isShape = _matchState == MatchStateID::Keyhole;
    return !IsDying() && !isShape && HasSavablePosition() && Definition->CanTakeHome;
}
bool DrawnObject::ShouldCreateDeathLoot() const {
    bool isOwed = IsAnyOf(m_deathReason, DeathReasonID::LifeTimedOut, DeathReasonID::HarvestedAway,
                          DeathReasonID::Tapped);
    return (isOwed && DeathLootTable()) || CustomCalls::Has(Definition->Event_DestroyedFunction) ||
           GetComponent<LifeTimer>();
}
bool DrawnObject::ShouldSave() const {
    if (!m_root || !HasSavablePosition() || _matchState == MatchStateID::BeingCarried) return false;
    bool isPaid = m_deathReason == DeathReasonID::Sold;
    if (_matchState == MatchStateID::Death ||
        (_matchState == MatchStateID::Dying && (isPaid || !ShouldCreateDeathLoot())))
        return false;
    return Definition->Saves;
}
bool DrawnObject::CanSpawnObjectsRightNow() const {
    return !Dead() && !IsTaken(_matchState) && _matchState != MatchStateID::FlyingToUI;
}
bool DrawnObject::IsFree() const {
    return !Dead() && IsAnyOf(_matchState, MatchStateID::Idle, MatchStateID::SwoopingToCell,
                              MatchStateID::PostSwoopStillSelected);
}
