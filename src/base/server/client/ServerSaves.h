#pragma once
#include <cstdint>
#include <string>

#include "engine/core/List.h"

/// Whether the server accepts another automatic save now.
struct UploadCheckResult {
    bool ok = false;
    int64_t time = 0;  // Unix second from which it does
};

/// A copy of the save on the server. The numbers are dragon power, healed cells, gems, coins, stone and the
/// highest level.
struct AutoSaveDataList_DTO {
    int id = 0;  // number of its slot
    List<int> gamedata, gamedata_cap;
    uint64_t u_time = 0;  // when it was saved, in Unix seconds
};

struct SaveData_DTO {
    std::string data;      // the save blob
    std::string fullPath;  // where the server keeps it
};
