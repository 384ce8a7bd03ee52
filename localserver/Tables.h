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
    /// Reads the table's rows from each package; throws `std::runtime_error` if one is damaged.
    Table(const std::vector<std::string>& packages, const std::string& name);
    /// The first row with this cell; null if there is none.
    const Row* Find(const std::string& caption, const std::string& text) const;
    const std::vector<Row>& Rows() const { return m_rows; }

private:
    void Read(const std::string& path);
    std::vector<Row> m_rows;
};

/// What the server needs from the game's data: the things for sale, their prices and contents.
struct Tables {
    /// The first package is the game.
    explicit Tables(const std::vector<std::string>& packages);
    int64_t Global(const std::string& name, int64_t missing) const;

    Table globals, magicPool, magicActions, bonusShop, eventShop, steamPoints, products, oldProducts,
        storageCells, welcomeBack;
    Calendar calendar;
};

}  // namespace localserver
