// Finding and claiming the partners that an object could merge with where it is about to settle.
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "creatures/Monster.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "objects/merge/ObjectAnim.h"

namespace {
/// Whether only the player's own merges count, not chain reactions.
bool AreChainsRestricted() {
    const GameSettings& settings = GameSettings::S();
    return Game::InAHomeArea() ? !settings.CampAllowChainReactions
                               : Game::InAwayLevel() && settings.LevelForbiddenChainReactions;
}

/// Whether the player only wants merges when dropping a thing onto one like it.
bool IsOverlapRequired() {
    const GameSettings& settings = GameSettings::S();
    return Game::InAHomeArea() ? settings.CampMergeRequiresOverlapToInitiate
                               : settings.LevelMergeRequiresOverlapToInitiate;
}

/// There is only one sign for the count, over what the player moves.
bool ShowsCount(const DrawnObject& object) {
    return GameSettings::S().MatchCountDisplay && MasterObjectMover::Instance().LastMovedObject() == &object;
}
}  // namespace

/// If chains are off, only what the player moves starts a merge.
bool DrawnObject::MayBeginMerge() const {
    bool isPlayersMove =
        m_looksAgain || m_userDirectedOffGridSwoop || MasterObjectMover::Instance().LastMovedObject() == this;
    return !AreChainsRestricted() || (isPlayersMove && ChainReactionDepth == 0);
}

bool DrawnObject::IsValidInputCategoryMatch(Ref<DrawnObject> partner) const {
    if (!partner || !Definition->MatchRecipe) return false;
    const MatchRecipe& recipe = *Definition->MatchRecipe;
    return (recipe.HasInputCategory() && partner->HasCategory(recipe.m_inputCategory)) ||
           partner->Definition->PrefabName == recipe.m_second_input_ID;
}

bool DrawnObject::TryClaimForMatch(Ref<DrawnObject> requester) {
    if (requester == this || _InMagnetStatus || _IsInactivation || IsBusy() || WasUnlockedWithGems())
        return false;
    // An object that leads others there takes the requester in when it lands.
    if (_matchState == MatchStateID::SwoopingToCell && m_userDirectedOnGridSwoop && !m_selected &&
        m_matchPartners.IsEmpty() && SwoopToCell_IsCloseEnoughToForceComplete())
        SwoopToCell_ForceComplete();
    if (m_selected || (!Idle() && _matchState != MatchStateID::ReservedForMatchRecheck)) {
        // This one calls the requester once it is ready. But results of one merge wait for the player.
        bool isOfSameMerge = MatchChainOriginatorGuid != k_NO_GUID &&
                             MatchChainOriginatorGuid == requester->MatchChainOriginatorGuid;
        if (RequiresCellPlacement() && !requester->m_selected && m_matchTarget != requester && !isOfSameMerge)
            m_wantedBy = requester;
        return false;
    }
    m_matchTarget = requester;
    SetMatchState(MatchStateID::ReservedForMatch);
    return true;
}

void DrawnObject::ReleaseMatchReservation() {
    bool wasMerging = _matchState == MatchStateID::Matching;  // its leader was removed before they met
    if (!wasMerging && _matchState != MatchStateID::ReservedForMatch &&
        _matchState != MatchStateID::ReservedForMatchRecheck && _matchState != MatchStateID::Death)
        ReportFault("Releasing " + GetNode()->Name() +
                    " from a match reservation, but it wasn't in the reserved state. It was " +
                    EnumText(_matchState));
    RemoveHighlight();
    ObjectAnim::StopPotentialMatch(this);
    if (_matchState == MatchStateID::Death) return;
    m_matchTarget = nullptr;
    SetMatchState(MatchStateID::Idle);
    if (!wasMerging) return;
    m_readyToBeDestroyedOnMatchComplete = false;
    if (m_metaCell) TrySwitchToSwooping();  // back to its own place
}

void DrawnObject::ClearMatchPartners() {
    if (ShowsCount(*this)) GameEventClearMatch::Fire(this);
    if (m_matchPartners.IsEmpty()) return;
    List<Ref<DrawnObject>> released;
    std::swap(released, m_matchPartners);
    for (const Ref<DrawnObject>& partner : released.Items())
        if (partner) partner->ReleaseMatchReservation();
    ObjectAnim::StopPotentialMatch_OnOwner(this);
}

/// Objects that came to rest beside the partners after they were found join in.
void DrawnObject::TakeLatePartners() {
    if (m_selected || !m_looksAgain || m_matchPartners.IsEmpty() || !m_targetMetaCell) return;
    m_targetMetaCell.FindAvailableMatchesFor_Recursive(Definition, m_matchPartners, this);
    for (int i = 0; i < m_matchPartners.Count(); ++i)
        if (Ref<DrawnObject> partner = m_matchPartners[i])
            partner->m_metaCell.FindAvailableMatchesFor_Recursive(Definition, m_matchPartners, this);
}

/// A claimed partner is gone. Decides again whether the rest can merge where this one is about to settle.
void DrawnObject::LosePartner(Ref<DrawnObject> partner) {
    m_matchPartners.Remove(partner);
    if (IsDying() || _matchState == MatchStateID::FlyingToUI) return;
    if (!RequiresCellPlacement()) return CheckForMatchPartners_OffGrid();
    MetaCell target = m_targetMetaCell;
    if (m_metaCell.IsOverlapObject(this)) VacateMetaCell();
    m_targetMetaCell = MetaCell();
    UpdateDragOrClickTargetCell(target, {.expectCurrentTargetMetaCellToBeNull = true});
}

bool DrawnObject::EnoughMatchPartners() const {
    if (m_matchPartners.IsEmpty()) return false;
    int needed = 2;
    const Ref<DrawnObject>& first = m_matchPartners.First();
    if (Game::InAHomeArea() && GameSettings::S().PreferDragonMerge5 && first &&
        (first->HasCategory(CategoryID::Dragons) || first->HasCategory(CategoryID::Eggs)))
        needed = 4;
    return m_matchPartners.Count() >= needed;
}

// ---- In cells ----

void DrawnObject::CheckForMatchPartners() {
    if (DEBUG::S().DisableMatching) return;
    if (!Definition->Matchable() || WasUnlockedWithGems() || _IsInactivation) return;
    ClearMatchPartners();
    MetaCell footprint = m_targetMetaCell ? m_targetMetaCell : m_metaCell;
    auto standsOnAlike = [&] {
        if (!footprint.Occupied()) return false;
        for (const Ref<DrawnObject>& occupant : footprint.GetOccupants())
            if (occupant == this ||
                (occupant->Definition != Definition && !IsValidInputCategoryMatch(occupant)))
                return false;
        return true;
    };
    bool mayMerge =
        footprint && MayBeginMerge() && (!IsOverlapRequired() || ChainReactionDepth > 0 || standsOnAlike());
    if (mayMerge) footprint.FindAvailableMatchesFor_Recursive(Definition, m_matchPartners, this);
    if (!EnoughMatchPartners()) return ClearMatchPartners();
    for (const Ref<DrawnObject>& partner : List<Ref<DrawnObject>>(m_matchPartners))
        partner->AddVisualsAsAMatchPartner(this, m_targetMetaCell);
    ObjectAnim::PlayPotentialMatch_OnOwner(this);
    if (ShowsCount(*this)) GameEventPotentialMatch::Fire(this, m_matchPartners.Count() + 1);
}

bool DrawnObject::CheckForEnoughMatchPartnersWithRespectToCell(const MetaCell& footprint) {
    footprint.FindAvailableMatchesFor_Recursive(Definition, m_matchPartners, this);
    return EnoughMatchPartners();
}

void DrawnObject::CheckForMatchPartnersInCell(const MetaCell& footprint, List<Ref<DrawnObject>>& partners) {
    List<Ref<Cell>> visited;
    footprint.FindAvailableMatchesFor_Recursive_NoReservation(Definition, partners, this, visited);
}

void DrawnObject::AddVisualsAsAMatchPartner(Ref<DrawnObject> leader, const MetaCell& target) {
    HighlightGreen();
    ObjectAnim::PlayPotentialMatch(leader, this, target);
}

// ---- Off the grid ----

void DrawnObject::CheckForMatchPartners_OffGrid() {
    if (DEBUG::S().DisableMatching) return;
    if (!Definition->Matchable() || !MayBeginMerge()) return;
    // The camp's dragons are only here to help.
    if (Ref<Monster> dragon = AsMonster(); dragon && dragon->AwayFromHome()) return;
    // Current partners may be found again.
    List<Ref<DrawnObject>> before;
    std::swap(before, m_matchPartners);
    for (const Ref<DrawnObject>& partner : before.Items())
        if (partner && !partner->IsDying()) partner->SetMatchState(MatchStateID::ReservedForMatchRecheck);

    const List<Ref<DrawnObject>> alike = Here().DrawnObjectLists[Definition];
    if (alike.Count() >= 3) {
        Ref<Board> board = Board::Instance();
        board->UpdateOffGridMatchLocations(alike);
        if (Ref<Cell> cell = board->GetCell(Position2D()))
            cell->FindAvailableMatchesFor_OffGrid(this, m_matchPartners, this);
    }
    for (const Ref<DrawnObject>& partner : before.Items())
        if (partner && !m_matchPartners.Contains(partner)) partner->ReleaseMatchReservation();
    if (!EnoughMatchPartners()) {
        ClearMatchPartners();
        if (!before.IsEmpty()) ObjectAnim::StopPotentialMatch_OnOwner(this);
        return;
    }
    for (const Ref<DrawnObject>& partner : List<Ref<DrawnObject>>(m_matchPartners))
        if (!before.Contains(partner)) partner->AddVisualsAsAMatchPartner(this, MetaCell());
    ObjectAnim::PlayPotentialMatch_OnOwner(this);
}

// ---- Taking a footprint ----

bool DrawnObject::TryOverlapOccupyTargetCell() {
    if (!m_targetMetaCell) return false;
    bool isThere = m_metaCell == m_targetMetaCell && m_metaCell.IsOverlapObject(this);
    if (!isThere && !m_targetMetaCell.CanBeOverlapOccupiedBy(this)) return false;
    OccupyMetaCell(MetaCell(m_targetMetaCell), true);
    return true;
}

bool DrawnObject::TryOccupyTargetMetaCellByPushingOccupants() {
    MetaCell target = m_targetMetaCell;
    if (!target || !target.OccupantsCanBePushedOutAndOccupiedBy(this)) return false;
    List<Ref<DrawnObject>> homeless;
    for (const Ref<DrawnObject>& occupant : target.GetOccupants()) {
        if (occupant == this) continue;
        occupant->VacateMetaCell();
        homeless.Add(occupant);
    }
    UpdateDragOrClickTargetCell(target, {.forceOccupyNewTargetImmediately = true});
    for (const Ref<DrawnObject>& object : homeless.Items())
        object->ForcePushHomelessObjectToNewLocationOrOrb(target);
    return true;
}
