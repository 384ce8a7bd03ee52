#pragma once
#include "save/cloud/ICloudDB.h"

/// Keeps each save at the support server, under its own name among the player's copies. That server has no
/// versions: a save's hash is its version, and each upload first checks what is there.
class AwsServerDB : public ICloudDB {
public:
    static constexpr const char* k_name = "fc_bin";

    Task<CloudAnswer> SaveAll(std::string version) override;
    Task<CloudAnswer> ReadSaveFile() override;

private:
    // The last try to replace a version, until there is an answer: its save may already be there.
    struct Attempt {
        std::string sent, version;
    } m_attempt;
};
