#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace localserver {

/// Replaces a damaged or missing database, without which no game could start; a damaged one stays as
/// "FILE.damaged". Uses its copy, and returns the copy's time in Unix seconds. Without a sound copy, it keeps
/// each table that can still be read completely, or none if the players are lost, and returns 0.
std::optional<int64_t> Repair(const std::string& file, const char* schema);

/// Where `Copy` keeps it.
inline std::string CopyOf(const std::string& file) {
    return file + ".ok";
}
/// Copies all or nothing, as there may be no room for it. Nobody may have the target open.
bool CopyFile(const std::string& from, const std::string& to);

}  // namespace localserver
