#pragma once
#include <optional>
#include <string>

#include "engine/core/Fields.h"

/// Where a game server is reached. Addresses end without a slash.
struct CDN_URL {
    std::string NewServer;  // empty: the one inside the game
    std::string NewCDN;     // another way to the same server; empty when there is none

    static void Describe(Fields<CDN_URL>& fields) {
        fields.Add<&CDN_URL::NewServer>().Add<&CDN_URL::NewCDN>();
    }
};

/// The package's "config/FenServerCfg".
struct FenServerCfg {
    CDN_URL url, DevUrl;  // for players, for developers of events

    static void Describe(Fields<FenServerCfg>& fields) {
        fields.Add<&FenServerCfg::url>().Add<&FenServerCfg::DevUrl>();
    }
    /// None when the game was packed without it.
    static const std::optional<FenServerCfg>& Get();
    static bool IsDev();
    const CDN_URL& Current() const { return IsDev() ? DevUrl : url; }
};
