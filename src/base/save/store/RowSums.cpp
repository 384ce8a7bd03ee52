#include "save/store/RowSums.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/text/Hashes.h"
#include "save/store/DatabaseCheck.h"

std::optional<RowSums> RowSums::Parse(const std::string& text) {
    // The first line is the sum of the others, which may be damaged themselves.
    const size_t end = text.find('\n');
    if (end == text.npos || text.substr(0, end) != Md5Text(text.substr(end + 1))) return {};
    RowSums sums;
    for (std::string_view line : Split(std::string_view(text).substr(end + 1), '\n'))
        if (size_t blank = line.find(' '); blank != line.npos)
            sums.m_sums.emplace(line.substr(blank + 1), line.substr(0, blank));
    return sums;
}

RowSums RowSums::Of(SQLiteHelper& database) {
    const auto last = database.Query("SELECT file, data FROM storage ORDER BY rowid DESC LIMIT 1");
    if (!last.empty() && last[0][0] == k_row)
        if (auto sums = Parse(last[0][1])) return *std::move(sums);
    RowSums sums;
    for (const auto& [key, text] : database.Query()) sums.Set(key, text);
    return sums;
}

std::vector<RowSums::Damage> RowSums::Check(SQLiteHelper& database) {
    // In one statement: the game may be writing.
    const auto rows = database.Query("SELECT file, data FROM storage ORDER BY rowid");
    if (rows.empty() || rows.back()[0] != k_row) return {};
    const auto sums = Parse(rows.back()[1]);
    if (!sums) return {};
    std::vector<Damage> damages;
    for (const auto& row : rows) {
        auto sum = sums->m_sums.find(row[0]);
        if (sum != sums->m_sums.end() && sum->second != Md5Text(row[1]))
            damages.push_back({row[0], row[1], sum->second});
    }
    return damages;
}

std::string RowSums::FindDamaged(SQLiteHelper& database) {
    const auto damages = Check(database);
    return damages.empty() ? "" : damages[0].key;
}

bool RowSums::Mend(SQLiteHelper& database, SQLiteHelper& copy) {
    bool isMended = false;
    for (const Damage& damage : Check(database)) {
        const auto kept = copy.Query("SELECT data FROM storage WHERE file = ?", {damage.key});
        if (kept.empty() || Md5Text(kept[0][0]) != damage.sum) continue;
        database.Query("UPDATE storage SET data = ? WHERE file = ? AND data = ?",
                       {kept[0][0], damage.key, damage.text});
        isMended = true;
    }
    return isMended;
}

void RowSums::Set(const std::string& key, const std::string& text) {
    m_sums[key] = Md5Text(text);
}

std::string RowSums::ToText() const {
    auto isReserved = [](const auto& sum) { return DatabaseCheck::IsReserved(sum.first); };
    if (std::ranges::all_of(m_sums, isReserved)) return "";
    std::string text;
    for (const auto& [key, sum] : m_sums) text += sum + " " + key + "\n";
    return Md5Text(text) + "\n" + text;
}
