// Taps, selection, and how an object shows what can be done with it.
#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "board/fog/CloudDungeon.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/InputManager.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Monster.h"
#include "engine/core/Scene.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tweens.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "level/Component_LevelMeter.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/Component_Spawner.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/DirectUpgradeObject.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/behaviours/TrashCan.h"
#include "objects/behaviours/WatchVideoAds.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/FCUtils.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/Track.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "ui/Component_NGUI_CloseWithExternalTap.h"
#include "worldmap/tips/TomeTip.h"

// ---- Taps ----

namespace {
/// Deselects a thing whose tap opens a window, so that the next tap opens it again.
void LetGoForWindow(const Ref<DrawnObject>& object) {
    if (object && PopupManager::First()) MasterObjectMover::Instance().DeselectIfActiveObject(object, false);
}
/// The thing stays selected while a filter asks something.
bool IsSwallowed(const Ref<DrawnObject>& object, TapBehaviorInput input) {
    if (Game::InHomeCampArea())
        for (const auto& filter : List(Game::S().OnTapFilter))  // a filter may remove itself
            if (filter(object, input)) return true;
    bool isSwallowed = CustomCalls::Run(object->Definition->InterceptTapFunc, object, {.input = input});
    LetGoForWindow(object);
    return isSwallowed;
}
/// The term for why a tap would waste it now; null if it wouldn't.
const char* ObjectionToTap(const Ref<DrawnObject>& object) {
    const MatchObjectDefinition& kind = *object->Definition;
    if (kind.ConfirmOnTap != ConfirmOnTapStrength::Needless) return nullptr;
    if (kind.TapBehavior && !kind.TapBehavior->Event_CustomTapFunction.empty())
        return CustomCalls::ObjectionTo(kind.TapBehavior->Event_CustomTapFunction, object);
    bool isAllAlive = Game::InHomeCampArea() && Board::Instance()->DeadCells.IsEmpty();
    return isAllAlive ? "Script/Info_NoDeadLand" : nullptr;
}
bool AsksFirst(const Ref<DrawnObject>& object) {
    switch (object->Definition->ConfirmOnTap) {
        case ConfirmOnTapStrength::x: return GameSettings::S().TapConfirmSettingOn;
        case ConfirmOnTapStrength::xx: return true;
        default: return ObjectionToTap(object);
    }
}
}  // namespace

void DrawnObject::Tapped() {
    if (!InTappableState() || _IsInactivation) return;
    if (Game::InAnEventArea_Type2_ScorePuzzle() && IsStuck() &&
        Definition->PrefabName != "ScorePuzzle_Generator")
        return;
    if (IsSwallowed(this, TapBehaviorInput::Tap)) return;
    if (!AsksFirst(this)) return ConfirmedTap();
    ShowConfirmationPopup();
    if (const char* objection = ObjectionToTap(this))
        FloatingText::CreateInfoText(Localization::Get(objection), InfoTextColorID::Red, this,
                                     TextAppearLocationID::Right);
}

void DrawnObject::ShowConfirmationPopup() {
    float top = DrawnBounds().max.y;
    Ref<Node> popup = Board::CreateInWorldUI("NGUI_InWorld_Confirmation", {X(), top});
    if (!popup) return;
    Callback<void()> confirm{this, [=, this] {
                                 Destroy(popup);
                                 ConfirmedTap();
                             }};
    popup->AddComponent<Component_NGUI_InWorld_SyncDrawnObject>()->SetDrawnObject(this, {0, top - Y()},
                                                                                  confirm);
    auto closer = popup->AddComponent<Component_NGUI_CloseWithExternalTap>();
    closer->Event_ToCallWhenHideIsActivated.Add({closer.Get(), [=] { Destroy(popup); }});
    busyMode.Subscribe({popup.Get(), [=](bool isBusy) {
                            if (isBusy) Destroy(popup);
                        }});
    Tweens::Start(popup, {.name = "PunchConfirmPopup",
                          .kind = TweenKind::PunchScale,
                          .seconds = 1,
                          .x = 0.00025f,
                          .y = 0.00025f});
}
void DrawnObject::ConfirmedTap() {
    if (!InTappableState()) return;  // things may have changed while the player thought about it
    TriggerTapBehavior(TapBehaviorInput::Tap);
    LetGoForWindow(this);
    if (Definition->DragonBreakable && AvailableForGeneralUse()) Monster::TrySendAttackerToTarget(this);
    TryRemoveTapArrow();
    if (!Definition->ShowTapArrowBeforeFirstTap || Definition->EverTapped) return;
    Definition->EverTapped = true;
    for (const Ref<DrawnObject>& alike : Here().DrawnObjectLists[Definition])
        if (alike) alike->TryRemoveTapArrow();
    auto& tapped = MatchObjectDefinition::S().TapArrow_EverTappedList;
    if (!tapped.Contains(Definition->PrefabName)) tapped.Add(Definition->PrefabName);
}

void DrawnObject::TapPaymentConfirmed() {
    if (!OnTapRequiresPayment()) return;  // two dialogs may have asked
    int cost = Definition->TapBehavior->OnTapGemCost;
    if (!Currencies::CanAfford(CurrencyID::Premium, cost))
        return ReportFault(
            fmt::format("Somehow confirmed a tap unlock payment when it wasn't affordable. Cost: {} {}", cost,
                        EnumText(CurrencyID::Premium)));
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::UNLOCK,
                       {.definition = Definition, .itemIID = int64_t(m_guid)});
    FCUtils::ReportChest("unlock", this);
    Track::SpendGems(CurrentLevel()->ID, cost, "Unlock Chest");
    Track::Tell("SpendGems_UnlockChest", cost);
    m_onTapCostPaid = true;
    TryRemoveLock(true);
}

void DrawnObject::DoubleTapped() {
    if (_IsInactivation || IsSwallowed(this, TapBehaviorInput::DoubleTap) || AsksFirst(this)) return;
    TriggerTapBehavior(TapBehaviorInput::DoubleTap);
    LetGoForWindow(this);
    bool wasTapped =
        m_tapToSendDragonTimeStamp && float(TimeStamp::GetElapsedSecondsSince(*m_tapToSendDragonTimeStamp)) <=
                                          k_secondsTimeoutAfterTapToActivateBeforeDoubleTapSendsDragon;
    if (!wasTapped || Harvest_IsAvailable(AutonomyLevelID::UserDirected))
        Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(this);
}

bool DrawnObject::OnlyOneTap() const {
    return Definition->IsUIKindOfObject;  // signs say the same each time
}

bool DrawnObject::OnTapRequiresPayment() const {
    return Definition->TapBehavior && Definition->TapBehavior->HasOnTapGemCost() && !m_onTapCostPaid &&
           Game::InAHomeArea();
}
bool DrawnObject::WasUnlockedWithGems() const {
    return Definition->TapBehavior && Definition->TapBehavior->HasOnTapGemCost() && m_onTapCostPaid &&
           Game::InAHomeArea();
}

// ---- Selection ----

bool DrawnObject::TrySelect() {
    for (const auto& filter : List(Game::S().OnSelectFilters))  // a filter may remove itself
        if (filter(this)) return false;
    return true;
}

namespace {
/// A tip covers the whole screen, so the pressed object gets its tap first.
Task<> ShowTipAfterTap(auto showTip) {
    if (InputManager::MainActionDown()) {
        while (InputManager::MainActionDown()) co_await NextFrame();
        co_await NextFrame();
    }
    showTip();
}
}  // namespace

void DrawnObject::Select() {
    if (CameraManager::Instance()) CameraManager::Instance()->ClearFollowTarget();
    m_selected = true;
    ObjectAnim::PlayGrabbed(this);
    AudioManager::PlayAt("SFX_SelectObject1", GetNode());
    int hidden = int(Definition->HideInfoAndHighlight);
    if (!(hidden & int(HideInfoAndHighlightEnum::Highlight))) HighlightGreen();
    if (!(hidden & int(HideInfoAndHighlightEnum::Info))) Component_ObjectInfoBar::ShowFor(this);
    if (!Definition->Selected_GameTip.empty())
        ShowTipAfterTap([tip = Definition->Selected_GameTip] { TomeTip::ShowDialog(tip); }).Forget();
    if (m_homeComponent) Component_MonsterHome::FocusedHome() = m_homeComponent;
}

void DrawnObject::Deselect() {
    MasterObjectMover::Instance().DeselectIfActiveObject(this, true);
    m_selected = false;
    RemoveHighlight();
    Component_ObjectInfoBar::ClearInfoOf(this);
    if (_matchState == MatchStateID::FlyingToUI || IsDying()) return;
    if (Dead() && OnAnyDeadCell() && m_targetMetaCell != m_metaCell) {
        InvalidPlacementDrop();
        return m_metaCell.UnhighlightAnyRedCells();
    }
    if (m_targetMetaCell && m_targetMetaCell != m_metaCell) {
        List<Ref<DrawnObject>> others = m_targetMetaCell.GetOccupants();
        others.Remove(this);  // it may still cover part of its target
        if (!others.IsEmpty() && m_targetMetaCell.CanBeCustomerOccupiedBy(this) &&
            Component_TrashCan::TakeDropped(others.First(), this))
            return;
        if (m_targetMetaCell.CanBeOccupiedBy(this))  // the target became free while the finger waited there
            return UpdateDragOrClickTargetCell(m_targetMetaCell, {.forceOccupyNewTargetImmediately = true});
        if (!TryOccupyTargetMetaCellByPushingOccupants()) InvalidPlacementDrop();
        return;
    }
    if (_matchState == MatchStateID::SwoopingToCell ||
        _matchState == MatchStateID::SwoopingToOffGridLocation ||
        _matchState == MatchStateID::ReservedByEnemy || m_metaCell != m_targetMetaCell)
        return;
    if (m_metaCell && (m_metaCell.Center - Position2D()).Length() > k_SwoopDistanceTolerance) {
        // It was dragged within its own cells, and settles there again.
        m_userDirectedOnGridSwoop = m_looksAgain = true;
        SetMatchState(MatchStateID::SwoopingToCell);
        return CheckForMatchPartners();
    }
    TakeLatePartners();
    SetMatchState(MatchStateID::Idle);
    if (m_metaCell && m_metaCell.Anchor()->IsKeyhole)
        CloudDungeon::UnlockCloudDungeon(m_metaCell.Anchor()->KeyedFogGroupId, true);
    TryActivateMatch();
}

void DrawnObject::InvalidPlacementDrop() {
    Ref<Board> board = Board::Instance();
    bool isPuzzle = Game::InAnEventArea_Type2_ScorePuzzle();
    MetaCellSearch search{.width = Definition->WidthInTiles,
                          .height = Definition->HeightInTiles,
                          .allowOverlapOfCenter = false,
                          .maximumRadius = isPuzzle ? -1 : 2,
                          .adjacency = CellAdjacencySearchTypeID::PreferAdjacent,
                          .allowSticky = !isPuzzle};
    // Next to the object it was dropped on, unless its old place is as near. On dead land, it stays.
    if (Ref<Cell> cell = board->GetCell(Position2D());
        !Dead() && cell && cell->m_occupant && cell->m_occupant != this) {
        const MetaCell& around = cell->m_occupant->m_metaCell;
        MetaCell beside = board->GetEmptyMetaCellNear(around, search);
        if (beside && (isPuzzle || !m_metaCell || beside.IsCloserToInCellRingCount(m_metaCell, around))) {
            UpdateDragOrClickTargetCell(beside);
            return SetMatchState(MatchStateID::SwoopingToCell);
        }
    }
    MetaCell home = m_metaCell;
    if (!home || home.IsOverlapObject(this)) {
        search.allowOverlapOfCenter = search.allowSticky = true;
        search.maximumRadius = -1;
        search.anchor = home ? home.Anchor()->Center() : Position2D();
        home = board->GetMetaCellNear(search);
    }
    AudioManager::PlayAt("SFX_InvalidPlacement", GetNode());
    if (!home) return void(Globals::SwoopDropToFreeMetaCell_OrShoveIntoOrb(this, false));
    UpdateDragOrClickTargetCell(home);
    SetMatchState(MatchStateID::SwoopingToCell);
}

std::string DrawnObject::GetDescriptionForInfoBar() const {
    Ptr<MatchObjectDefinition> inactive = MatchObjectDefinition::S().InactivationMatchObjectDefinition;
    return (_IsInactivation && inactive ? inactive : Definition)->DescriptionShort_Base();
}

// ---- Highlights ----

bool DrawnObject::Matchable() const {
    return Definition->Matchable() && !_IsInactivation;
}

/// Shows what the player can do: yellow can be moved, green can be merged, brown can't be moved.
std::string DrawnObject::HighlightName() const {
    bool inCells = Definition->RequiresCellPlacement;
    std::string size = fmt::format("{}x{}", Definition->WidthInTiles, Definition->HeightInTiles);
    if (Definition->Draggable && Matchable()) {
        if (!inCells) return "Highlight Circle";
        std::string base = IsLockMode ? "Highlight_CannotLock" : "Highlight_SelectedObject";
        if (PrefabDB::PrefabExists(base + size)) return base + size;
        ReportFault("Could not find a highlight prefab for object with these dimensions. Expected: " + base +
                    size + " for object " + ToString());
        return "Highlight_SelectedObject";
    }
    if (Definition->Draggable && Game::InAHomeArea() && GetObjectCountOfType(Definition) > 2 &&
        !HasTapsAvailable())
        TomeTip::ShowGameTip(GameTipTypeID::Tip_NonMatchingObjects);
    std::string color = !Definition->Draggable ? "Brown"
                        : IsLockMode           ? "CannotLock"
                        : _IsInactivation      ? "Purple"
                                               : "Yellow";
    std::string sized = "Highlight_" + color + size;
    if (inCells && PrefabDB::PrefabExists(sized)) return sized;
    if (inCells)
        ReportFault(fmt::format("Unhandled object dimensions for finding a {} highlight: {} ({}, {})",
                                color == "Brown" ? "Brown" : "Yellow", ToString(), Definition->WidthInTiles,
                                Definition->HeightInTiles));
    return "Highlight Circle_" + color + "1x1";
}

void DrawnObject::HighlightGreen() {
    RemoveHighlight();
    m_highlight = Globals::CreateFromPrefab(HighlightName());
    if (!m_highlight) return;
    m_highlight->SetParent(m_root, false);
    m_highlight->SetLocalPosition({});
}
void DrawnObject::RemoveHighlight() {
    Destroy(m_highlight);
    m_highlight = nullptr;
}

void DrawnObject::SetLockMode(bool isLock, bool forceHighlight) {
    IsLockMode = isLock;
    S().OnMayBeTakenChanged.CallEach("OnMayBeTakenChanged", this);
    if (m_selected || forceHighlight) HighlightGreen();
}

void DrawnObject::SetInactivation() {
    if (Definition->DisableInactivation || _IsInactivation) return;
    _IsInactivation = true;
    S().OnMayBeTakenChanged.CallEach("OnMayBeTakenChanged", this);
    ClearMatchPartners();  // if caught on the way to them, it would merge when released
    if (m_metaCell.IsOverlapObject(this)) InvalidPlacementDrop();
    if (m_selected) Deselect();
    Destroy(Ref<Component>(GetComponent<DirectUpgradeObject>()));
    Destroy(Ref<Component>(GetComponent<WatchVideoAds>()));
    Destroy(Ref<Component>(m_spawnComponent));
    m_spawnComponent = nullptr;
    if (m_LevelMeterComponent) {
        m_LevelMeterComponent->StopTimer();
        Destroy(Ref<Component>(m_LevelMeterComponent));
    }
    TryRemoveLock(false);
    TryRemoveTapArrow();
    if (m_meter) m_meter->DetachProgressBar();
    if (Ref<LifeTimer> life = GetComponent<LifeTimer>()) {
        life->Clear();
        Destroy(Ref<Component>(life));
    }
    OnDrawnObjProgressInactivation.CallEach("OnDrawnObjProgressInactivation", this);
}

// ---- Paths ----

void DrawnObject::SwoopOffGridTo(Vector2 point, bool showGreenArrow, bool userDirected) {
    m_offGridSwoopTarget = point;
    m_userDirectedOffGridSwoop = userDirected;
    SetMatchState(MatchStateID::SwoopingToOffGridLocation);
    if (showGreenArrow) AddGreenArrow(point);
}

void DrawnObject::AddGreenArrow(Vector2 point) {
    if (!m_greenDownArrow) m_greenDownArrow = Create("GreenDownArrow_Root", CreateReason::Particle);
    if (!m_greenDownArrow) return;
    m_greenDownArrow->SetRootPosition(point);
    ObjectAnim::PlayGreenArrowAppear(m_greenDownArrow);
}
void DrawnObject::RemoveGreenArrow() {
    if (m_greenDownArrow) m_greenDownArrow->DestroyDrawnObject_Immediate(DeathReasonID::PurposeFulfilled);
    m_greenDownArrow = nullptr;
}
