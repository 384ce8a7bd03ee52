#pragma once
#include <string>

namespace localserver {

/// Puts a new database in the place of a damaged one, with which no game could begin any more. It gets each
/// table that can still be read whole; the damaged one stays as "FILE.damaged". When the players or their
/// secrets are lost, all is as it was at the last start: a copy of each sound database stays as "FILE.ok".
void Repair(const std::string& file, const char* schema);

}  // namespace localserver
