#pragma once
#include "save/cloud/ICloudDB.h"

/// Keeps each save at the support server, under a name of its own among the player's copies there. That
/// server knows no versions: a save's hash is its version, and each upload looks first what lies there.
class AwsServerDB : public ICloudDB {
public:
    static constexpr const char* k_name = "fc_bin";

    Task<CloudAnswer> SaveAll(std::string version) override;
    Task<CloudAnswer> ReadSaveFile() override;

private:
    // To replace a version, as long as no answer came: the save may lie there already.
    struct Attempt {
        std::string sent, version;
    } m_attempt;
};
