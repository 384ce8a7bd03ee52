#include "board/grid/CellList.h"

#include "board/grid/Cell.h"

bool CellList::Contains(const Ref<Cell>& cell) const {
    size_t number = size_t(cell->m_number);
    return number < m_places.size() && m_places[number] >= 0;
}

void CellList::Add(const Ref<Cell>& cell) {
    if (Contains(cell)) return;
    size_t number = size_t(cell->m_number);
    if (number >= m_places.size()) m_places.resize(number + 1, -1);
    m_places[number] = int(m_cells.size());
    m_cells.push_back(cell);
    ++m_count;
    ++m_version;
}

bool CellList::Remove(const Ref<Cell>& cell) {
    if (!Contains(cell)) return false;
    int& place = m_places[size_t(cell->m_number)];
    m_cells[size_t(place)] = nullptr;
    place = -1;
    --m_count;
    ++m_version;
    return true;
}

Ref<Cell> CellList::operator[](int index) const {
    CloseGaps();
    if (index < 0 || index >= m_count) ThrowIndex(index, m_count);
    return m_cells[size_t(index)];
}

void CellList::CloseGaps() const {
    if (m_cells.size() == size_t(m_count)) return;
    size_t kept = 0;
    for (Ref<Cell>& cell : m_cells) {
        if (!cell) continue;
        m_places[size_t(cell->m_number)] = int(kept);
        m_cells[kept++] = cell;
    }
    m_cells.resize(kept);
    m_count = int(kept);  // cells may have been destroyed with their scene
}
