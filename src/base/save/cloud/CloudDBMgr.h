#pragma once
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "save/cloud/ICloudDB.h"

/// The cloud in which the player's save is kept. There is none before the sign-in starts.
class CloudDBMgr {
public:
    static CloudDBMgr& getInstance() { return Static<CloudDBMgr>(); }
    CloudDBMgr();

    void init();

    DateTime requestNetworkTime() { return currentDB->requestNetworkTime(); }
    Task<CloudAnswer> SaveAll(std::string version) { return currentDB->SaveAll(std::move(version)); }
    Task<CloudAnswer> ReadSaveFile() { return currentDB->ReadSaveFile(); }

private:
    Shared<ICloudDB> currentDB;
};
