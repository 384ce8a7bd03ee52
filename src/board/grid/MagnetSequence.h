#pragma once
#include "board/grid/MetaCell.h"

/// The free footprints around a cell, ring by ring, to which a magnet pulls objects of a kind. It looks at
/// the board anew for each, so frames may pass between them.
class MagnetSequence {
public:
    /// Objects of one chain count as one kind on request.
    MagnetSequence(Ref<Cell> center, Ptr<MatchObjectDefinition> definition, List<Ref<DrawnObject>> objects,
                   bool matchChain);
    /// False after the last one. A none footprint ends each ring.
    bool Next(MetaCell& footprint);

    /// Who is still to be pulled: the magnet takes them from the end. Those that stand near already leave by
    /// themselves.
    List<Ref<DrawnObject>> Objects;

private:
    void BeginRing();

    Ref<Cell> m_center;
    Ptr<MatchObjectDefinition> m_definition;
    bool m_matchChain;
    int m_radius = -1, m_largestRadius = 0;
    List<MetaCell> m_ring;
    int m_next = 0;
};
