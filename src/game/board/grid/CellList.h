#pragma once
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Ref.h"

class Cell;

/// Cells in the order in which they were added, each once. Thousands come and go while a large board loads,
/// so adding, removing and finding take constant time.
class CellList {
public:
    int Count() const { return m_count; }
    bool IsEmpty() const { return m_count == 0; }
    Ref<Cell> operator[](int index) const;  // throws for a bad index
    Ref<Cell> First() const { return (*this)[0]; }
    bool Contains(const Ref<Cell>& cell) const;
    /// Does nothing for a cell that is there already.
    void Add(const Ref<Cell>& cell);
    bool Remove(const Ref<Cell>& cell);

    /// Throws at its next step if the list has changed.
    class Walk {
    public:
        Walk(const CellList* list, size_t index) : m_list(list), m_index(index), m_version(list->m_version) {}
        const Ref<Cell>& operator*() const { return m_list->m_cells[m_index]; }
        Walk& operator++() {
            ++m_index;
            if (m_list->m_version != m_version) ThrowChanged();
            return *this;
        }
        bool operator!=(const Walk& end) const { return m_index != end.m_index; }

    private:
        const CellList* m_list;
        size_t m_index;
        uint32_t m_version;
    };
    Walk begin() const {
        CloseGaps();
        return Walk(this, 0);
    }
    Walk end() const { return Walk(this, m_cells.size()); }

private:
    void CloseGaps() const;

    // A removed cell leaves a gap, which is closed when the order is next needed.
    mutable std::vector<Ref<Cell>> m_cells;
    mutable std::vector<int> m_places;  // by cell number; -1 if it isn't here
    mutable int m_count = 0;
    uint32_t m_version = 0;
};
