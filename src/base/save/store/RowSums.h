#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

class SQLiteHelper;

/// A sum of each text in a save database, by which one that has changed by itself is told from a sound one.
/// They are a row of their own, always the last to be written: what an older game writes comes behind it, and
/// then they tell nothing.
class RowSums {
public:
    /// Older games pass over rows with such names, also where they compare saves.
    static constexpr const char* k_row = "__timeStampSums";

    /// Those of the database. Where they tell nothing they are made anew, of whatever is there.
    static RowSums Of(SQLiteHelper& database);
    /// The key of a text that isn't what was written; empty when there is none, or nobody can tell.
    static std::string FindDamaged(SQLiteHelper& database);
    /// Puts back what a copy still has as it was written. False when it has nothing of that.
    static bool Mend(SQLiteHelper& database, SQLiteHelper& copy);

    void Set(const std::string& key, const std::string& text);
    void Remove(const std::string& key) { m_sums.erase(key); }
    /// Empty where no game was saved yet: to older games the database must look unused.
    std::string ToText() const;

private:
    struct Damage {
        std::string key, text, sum;  // the sum of what was written
    };
    static std::optional<RowSums> Parse(const std::string& text);
    static std::vector<Damage> Check(SQLiteHelper& database);

    std::map<std::string, std::string> m_sums;
};
