#include "board/grid/MagnetSequence.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

MagnetSequence::MagnetSequence(Ref<Cell> center, Ptr<MatchObjectDefinition> definition,
                               List<Ref<DrawnObject>> objects, bool matchChain)
    : Objects(std::move(objects)), m_center(center), m_definition(definition), m_matchChain(matchChain) {}

bool MagnetSequence::Next(MetaCell& footprint) {
    if (m_radius < 0) {
        for (const Ref<DrawnObject>& object : Objects) object->_InMagnetStatus = true;
        m_largestRadius = Board::Instance()->MaxCellCountToEdgeOfBoardFrom(m_center);
        BeginRing();
    }
    if (m_radius > m_largestRadius) return false;
    while (m_next < m_ring.Count()) {
        footprint = m_ring[m_next++];
        if (!footprint.Occupied()) return true;
    }
    footprint = {};
    BeginRing();
    return true;
}

void MagnetSequence::BeginRing() {
    m_next = 0;
    m_ring.Clear();
    if (++m_radius > m_largestRadius) return;
    MetaCellSearch search{.width = m_definition->WidthInTiles,
                          .height = m_definition->HeightInTiles,
                          .allowOverlapOfCenter = false,
                          .allowOccupied = true,
                          .allowSticky = false};
    for (const MetaCell& footprint : Board::Instance()->GetMetaCellRing(search, m_center, m_radius)) {
        if (footprint.OverlapOccupied()) continue;
        if (!footprint.Occupied()) {
            m_ring.Add(footprint);
        } else if (footprint.IsFullyOccupiedBy(m_definition, m_matchChain)) {
            Ref<DrawnObject> near = footprint.Anchor()->m_occupant;
            if (Objects.Remove(near)) near->_InMagnetStatus = false;
        }
    }
    if (Objects.IsEmpty()) m_ring.Clear();
}
