// How like objects find each other from cell to cell.
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "objects/merge/DrawnObject.h"

namespace {
bool IsAlike(const Ref<DrawnObject>& occupant, Ptr<MatchObjectDefinition> definition,
             const Ref<DrawnObject>& requester) {
    return occupant->Definition == definition || requester->IsValidInputCategoryMatch(occupant);
}
void ReportHomeless(const Ref<DrawnObject>& partner) {
    ReportFault("ERROR: Found a match partner through a cell, but the partner's m_metaCell is null: " +
                partner->ToString());
}
}  // namespace

void Cell::RecursiveFindMatches(Ptr<MatchObjectDefinition> definition, List<Ref<DrawnObject>>& partners,
                                Ref<DrawnObject> requester) {
    Ref<DrawnObject> occupant = m_occupant;
    // A claimed object refuses the next claim, which ends the search.
    if (!occupant || !IsAlike(occupant, definition, requester) || !occupant->TryClaimForMatch(requester))
        return;
    partners.Add(occupant);
    if (!occupant->Footprint()) return ReportHomeless(occupant);
    MetaCell footprint = occupant->Footprint();
    footprint.FindAvailableMatchesFor_Recursive(definition, partners, requester);
}

void Cell::RecursiveFindMatches_NoReservation(Ptr<MatchObjectDefinition> definition,
                                              List<Ref<DrawnObject>>& partners, Ref<DrawnObject> requester,
                                              List<Ref<Cell>>& visited) {
    if (visited.Contains(this)) return;
    visited.Add(this);
    if (!m_occupant || !IsAlike(m_occupant, definition, requester)) return;
    partners.Add(m_occupant);
    if (!m_occupant->Footprint()) return ReportHomeless(m_occupant);
    m_occupant->Footprint().FindAvailableMatchesFor_Recursive_NoReservation(definition, partners, requester,
                                                                            visited);
}

List<Ref<DrawnObject>> Cell::GetOffGridObjectsAboveMe() const {
    List<Ref<DrawnObject>> above;
    for (const Ref<DrawnObject>& object : DrawnObject::Here().OffGridObjects)
        if (ContainsPoint(object->Position2D())) above.Add(object);
    return above;
}

bool Cell::CheckForOffGridMatchPartners(Ref<DrawnObject> master, List<Ref<DrawnObject>>& partners,
                                        Ref<DrawnObject> requesterToIgnore) {
    // Some have moved away since they were registered here.
    m_offGridMatchObjects.RemoveAll(
        [this](const Ref<DrawnObject>& object) { return !object || !ContainsPoint(object->Position2D()); });
    if (m_offGridMatchObjects.IsEmpty() || m_offGridMatchObjects.First()->Definition != master->Definition)
        return false;
    int before = partners.Count();
    for (const Ref<DrawnObject>& object : m_offGridMatchObjects)
        if (object != master && object->TryClaimForMatch(requesterToIgnore)) partners.Add(object);
    return partners.Count() > before;
}

void Cell::FindAvailableMatchesFor_OffGrid(Ref<DrawnObject> master, List<Ref<DrawnObject>>& partners,
                                           Ref<DrawnObject> requesterToIgnore) {
    CheckForOffGridMatchPartners(master, partners, requesterToIgnore);
    for (const Ref<Cell>& neighbor : Neighbors())
        neighbor->RecursiveFindMatches_OffGrid(master, partners, requesterToIgnore);
}

void Cell::RecursiveFindMatches_OffGrid(Ref<DrawnObject> master, List<Ref<DrawnObject>>& partners,
                                        Ref<DrawnObject> requesterToIgnore) {
    if (!CheckForOffGridMatchPartners(master, partners, requesterToIgnore)) return;
    for (const Ref<Cell>& neighbor : Neighbors())
        neighbor->RecursiveFindMatches_OffGrid(master, partners, requesterToIgnore);
}
