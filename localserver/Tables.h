#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "localserver/Calendar.h"

namespace localserver {

/// A row of one of the game's packed tables, by column caption.
class Row {
public:
    std::map<std::string, std::string> cells;

    const std::string& Text(const std::string& caption) const;
    int64_t Int(const std::string& caption) const;  // 0 for an empty cell
};

class Table {
public:
    Table() = default;
    /// The rows that each package has of it; throws `std::runtime_error` for a damaged one.
    Table(const std::vector<std::string>& packages, const std::string& name);
    /// The first row with this cell; null for none.
    const Row* Find(const std::string& caption, const std::string& text) const;
    const std::vector<Row>& Rows() const { return m_rows; }

private:
    void Read(const std::string& path);
    std::vector<Row> m_rows;
};

/// What the server must know of the game's data: what is sold, for how much, and what it brings.
struct Tables {
    /// The first package is the game.
    explicit Tables(const std::vector<std::string>& packages);
    int64_t Global(const std::string& name, int64_t missing) const;

    Table globals, magicPool, magicActions, bonusShop, eventShop, steamPoints, products, oldProducts,
        storageCells, welcomeBack;
    Calendar calendar;
};

}  // namespace localserver
