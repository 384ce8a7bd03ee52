#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace localserver {

/// Puts a new database in the place of a damaged one, with which no game could begin any more, or of a
/// missing one; the damaged one stays as "FILE.damaged". Its copy is taken, and its time answered, in Unix
/// seconds. Without a sound copy each table is taken that can still be read whole, or none without the
/// players, and 0 is answered.
std::optional<int64_t> Repair(const std::string& file, const char* schema);

/// Where `Copy` keeps it.
inline std::string CopyOf(const std::string& file) {
    return file + ".ok";
}
/// Whole or not at all: there may be no room for it. Nobody may have the second one open.
bool CopyFile(const std::string& from, const std::string& to);

}  // namespace localserver
