#pragma once
#include <optional>
#include <string>

#include "engine/core/Fields.h"

/// The addresses of a game server, without a slash at the end.
struct CDN_URL {
    std::string NewServer;  // empty for the server inside the game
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
    /// None if the game was packed without it.
    static const std::optional<FenServerCfg>& Get();
    static bool IsDev();
    const CDN_URL& Current() const { return IsDev() ? DevUrl : url; }
};
