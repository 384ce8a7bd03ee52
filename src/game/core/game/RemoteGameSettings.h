#pragma once
#include <optional>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Task.h"

/// What the server says about how the game works. Values missing from its answer stay as they are here.
struct RemoteGameSettings {
    int AUTO_SAVE_INTERVAL = 60;  // seconds
    bool Upload_Ads_Log = true;
    bool UPDATE_OPTIMISATION = true;
    bool AUTO_SAVE_OPTIMISATION = true;
    bool EnableServerCmd = true;
    bool USE_OLD_SERVER_CMD = true;
    std::string LIVE_APP_VERSION;  // the newest version that players have; empty if unknown

    /// Asks the server until it has answered once; none without an answer.
    static Task<std::optional<RemoteGameSettings>> GetRemoteSettings();

    static void Describe(Fields<RemoteGameSettings>& fields) {
        using T = RemoteGameSettings;
        fields.Add<&T::AUTO_SAVE_INTERVAL>().Add<&T::Upload_Ads_Log>();
        fields.Add<&T::UPDATE_OPTIMISATION>().Add<&T::AUTO_SAVE_OPTIMISATION>();
        fields.Add<&T::EnableServerCmd>().Add<&T::USE_OLD_SERVER_CMD>();
        fields.Add<&T::LIVE_APP_VERSION>();
    }
};
