#pragma once
#include <optional>
#include <string>

#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// Small questions to the game's server that need no session.
class SimpleHttpRequestMgr {
public:
    static SimpleHttpRequestMgr& Instance() { return Static<SimpleHttpRequestMgr>(); }

    /// Until it is set, the game's server.
    void SetHost(std::string host) { m_host = std::move(host); }

    /// The newest build of a distribution channel; 0 when that can't be learnt.
    Task<int> GetServerBuildVersionByChannel(std::string_view channel) const;
    /// The remote settings, as JSON; none without an answer.
    Task<std::optional<std::string>> QueryGameConfig() const;

    struct Translation {
        std::optional<std::string> data;  // none: there is nothing newer
        std::string version;
    };
    /// Asks for a translation newer than the stored one, whose version is empty when there is none.
    Task<Translation> CheckI2Update(std::string version, std::string localVer) const;

private:
    std::string AddressOf(std::string_view path) const;

    std::string m_host;
};
