#include "localserver/Share.h"

#include "localserver/Call.h"
#include "localserver/CloudCalls.h"

namespace localserver {

void share::CheckFiles(Database& database, const std::string& player) {
    int64_t size = CloudStorage(database, 0).SizeOf(player);
    Rows rows = database.Query(
        "SELECT TOTAL(length(save) + ?2) + (SELECT TOTAL(length(bytes) + ?2) FROM support WHERE player = ?1)"
        " FROM saves WHERE player = ?1",
        player, k_leastFile);
    if (rows.Next()) size += rows.Int(0);
    if (size > k_files) throw Refusal{413, "E_FULL"};
}

}  // namespace localserver
