#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

namespace localserver {
class Database;
}

/// What one player, or all strangers together, may leave here, and how much one message may ask for. It is
/// well above what years of play need. What goes beyond it is refused, and what lies there stays; but of keys
/// and events the newest do.
namespace localserver::share {

constexpr size_t k_record = 512 << 10;  // bytes of a player's records, from which on their lists don't grow
constexpr int64_t k_orders = 250'000;   // and as many purchases
constexpr int64_t k_keys = 10;          // to the cloud's storage; the newest
constexpr int64_t k_files = 64 << 20;   // bytes of his saves, of what he sent for help, and of his cloud
constexpr int64_t k_leastFile = 4096;   // what a small one counts

constexpr int64_t k_reports = 10'000;        // of purchases, and as many of events, the newest
constexpr size_t k_longestReport = 8 << 10;  // bytes

// Nobody else is answered while a message is worked through.
constexpr int k_longestList = 1000;    // all lists of a message together
constexpr size_t k_longestName = 200;  // bytes of what a game names itself: an order, a report

/// Refuses the request when a player's files have become too many.
void CheckFiles(Database& database, const std::string& player);

}  // namespace localserver::share
