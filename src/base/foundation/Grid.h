#pragma once
#include <vector>

#include "engine/core/Errors.h"

/// Values by column and row.
template <class T>
class Grid {
public:
    Grid() = default;
    Grid(int width, int height)
        : m_width(width), m_height(height), m_values(size_t(width) * size_t(height)) {}

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < m_width && y < m_height; }
    /// The default if outside.
    T Get(int x, int y) const { return Contains(x, y) ? m_values[Place(x, y)] : T(); }
    /// Throws if outside.
    void Set(int x, int y, T value) {
        if (!Contains(x, y))
            ThrowIndex(x < 0 || x >= m_width ? x : y, x < 0 || x >= m_width ? m_width : m_height);
        m_values[Place(x, y)] = std::move(value);
    }

private:
    size_t Place(int x, int y) const { return size_t(x) * size_t(m_height) + size_t(y); }

    int m_width = 0, m_height = 0;
    std::vector<T> m_values;
};
