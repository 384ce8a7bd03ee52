#pragma once
#include <optional>
#include <string>

#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// Small questions to the game's server that need no session.
class SimpleHttpRequestMgr {
public:
    static SimpleHttpRequestMgr& Instance() { return Static<SimpleHttpRequestMgr>(); }

    /// Until a host is set, the game's server is asked.
    void SetHost(std::string host) { m_host = std::move(host); }

    /// Returns the newest build of a distribution channel; 0 if that can't be found out.
    Task<int> GetServerBuildVersionByChannel(std::string_view channel) const;
    /// The remote settings, as JSON; none without an answer.
    Task<std::optional<std::string>> QueryGameConfig() const;

    struct Translation {
        std::optional<std::string> data;  // none if there is nothing newer
        std::string version;
    };
    /// Asks for a translation newer than the stored one. The version is empty if none is stored.
    Task<Translation> CheckI2Update(std::string version, std::string localVer) const;

private:
    std::string AddressOf(std::string_view path) const;

    std::string m_host;
};
