#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

namespace localserver {
class Database;
}

/// How much one player, or all strangers together, may store here, and how much one message may ask for. The
/// limits are well above what years of play need. Beyond them, new data is refused and the old is kept; only
/// for keys and events, the newest are kept.
namespace localserver::share {

constexpr size_t k_record = 512 << 10;  // bytes of a player's records, beyond which their lists stop growing
constexpr int64_t k_orders = 250'000;   // also the limit for purchases
constexpr int64_t k_keys = 10;          // for the cloud storage; the newest are kept
constexpr int64_t k_files = 64 << 20;   // bytes of the player's saves, support files and cloud
constexpr int64_t k_leastFile = 4096;   // added to the size of each file

constexpr int64_t k_reports = 10'000;        // for purchases; also for events, keeping the newest
constexpr size_t k_longestReport = 8 << 10;  // bytes

// No other request is answered while a message is processed.
constexpr int k_longestList = 1000;    // for all lists of a message together
constexpr size_t k_longestName = 200;  // bytes, for names chosen by a game: of an order, a report

/// Refuses the request if a player's files take too much space.
void CheckFiles(Database& database, const std::string& player);

}  // namespace localserver::share
