#pragma once
#include "engine/core/Map.h"
#include "server/client/MagicPool.h"
#include "server/client/MonthCard.h"

struct EggStorageDTO {
    bool Unlock = false;
    int Size = 0;  // cells
    bool OrbMachineUnlock = false;
};

/// What the player bought in the server's shop, by the item's save id.
struct ShopStatus {
    Map<std::string, int64_t> time;  // when it was last bought, in Unix seconds
    Map<std::string, int64_t> count;
};

/// What the server knows about the player at sign-in.
struct UserInfo {
    std::string GameID;                          // names the saves
    std::string Guid;                            // the server's own id of the player
    std::string Passwd;                          // the same as `Guid`, not a password
    std::string ServerId;                        // the server that these ids belong to, if known
    Map<std::string, std::string> PlatformInfo;  // the player's id on each sign-in platform
    std::string LastLoginPlatform;
    int64_t ForbiddenHarvestStamp = 0;  // Unix second at which the harvest pause ends
    ServerBalances Currencys;
    EggStorageDTO EggStorage;
    List<MonthCard> MonthCardList;
    ::ShopStatus ShopStatus;
    bool AutoSaveData = false;  // whether the server has an automatic save
    ::MagicPool MagicPool;

    /// The player's id on the platform of this sign-in.
    std::string GetThirdId() const {
        return PlatformInfo.Get(LastLoginPlatform, "UnknownId(" + LastLoginPlatform + ")");
    }
};
