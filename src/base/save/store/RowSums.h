#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

class SQLiteHelper;

/// Checksums of the texts in a save database, which reveal texts that were damaged on disk. They are
/// a row of their own, always written last: rows that an older game writes come after it, and make
/// the checksums invalid.
class RowSums {
public:
    /// Older games ignore rows with such names, even when they compare saves.
    static constexpr const char* k_row = "__timeStampSums";

    /// The checksums of the database. If they are invalid, they are calculated again from the current texts.
    static RowSums Of(SQLiteHelper& database);
    /// The key of a text that differs from what was written; empty if there is none or nobody can tell.
    static std::string FindDamaged(SQLiteHelper& database);
    /// Restores damaged texts from a copy that still has the originals. False if it has none of them.
    static bool Mend(SQLiteHelper& database, SQLiteHelper& copy);

    void Set(const std::string& key, const std::string& text);
    void Remove(const std::string& key) { m_sums.erase(key); }
    /// Empty if no game was saved yet, as the database must look unused to older games.
    std::string ToText() const;

private:
    struct Damage {
        std::string key, text, sum;  // the checksum when it was written
    };
    static std::optional<RowSums> Parse(const std::string& text);
    static std::vector<Damage> Check(SQLiteHelper& database);

    std::map<std::string, std::string> m_sums;
};
