#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Map.h"
#include "services/IAnalyticsService.h"
#include "services/analytics/DictionaryFile.h"
#include "services/analytics/EventBuffer.h"

struct GAConfig {
    std::string ApplicationId, UserUniqueId, ApplicationVersion, AnalyticsEndpoint;
    BufferType bufferType = BufferType::SYNC;
    Map<std::string, Callback<std::string()>> PayloadAdditions;  // what each event carries besides

    /// Logs what is missing.
    bool IsValid() const;
};

/// Sends events of play to a collector: the installation, each session, what the game reports and what was
/// paid. A session goes on when the player comes back soon.
class GAnalytics : public Object {
public:
    using Values = IAnalyticsService::Values;

    explicit GAnalytics(GAConfig config);
    void TrackEvent(const std::string& name, const Values& parameters);
    void TrackRevenue(int amount, const Values& parameters);
    Json CreateServerRevenueEvent(int amount, const Values& parameters) const;
    bool HasPendingEvents() const { return m_buffer->HasPendingEvents(); }
    /// Deletes what is on the device; nothing is collected from then on.
    void DestroyAnalyticsData();

    GAConfig config;

private:
    explicit GAnalytics(GAConfig config, Crypter crypter);
    static Crypter MakeCrypter();
    Json Event(const char* type, Json details, const Values& parameters) const;
    void TrackInstall();
    void TrackLogin();
    void StartSession();
    void EndSession();
    void OnPaused(bool isPaused);

    DictionaryFile m_store;
    Shared<EventBuffer> m_buffer;
    bool m_isPaused = false, m_isDestroyed = false;
};
