#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Map.h"
#include "services/IAnalyticsService.h"
#include "services/analytics/DictionaryFile.h"
#include "services/analytics/EventBuffer.h"

/// In `DEBUG`, each step is logged.
ENUM(GAMode, DEBUG, PROD)
ENUM(GAEnvironment, Sandbox, Production)

struct GAConfig {
    std::string ApplicationId, UserUniqueId, ApplicationVersion;
    std::string IDFA;                                 // the device's advertising id
    std::string sandboxEndpoint, productionEndpoint;  // the collector's addresses
    GAEnvironment Env = GAEnvironment::Production;
    GAMode Mode = GAMode::PROD;
    BufferType bufferType = BufferType::SYNC;
    std::string isSDKOnline = "1";                               // "0" if the latest event has not arrived
    Map<std::string, Callback<std::string()>> PayloadAdditions;  // additional values for each event

    void AddToPayload(const std::string& key, const Callback<std::string()>& text) {
        PayloadAdditions.Set(key, text);
    }
    void SetSDKOnline() { isSDKOnline = "1"; }
    void SetSDKOffline() { isSDKOnline = "0"; }
    const std::string& AnalyticsEndpoint() const {
        return Env == GAEnvironment::Sandbox ? sandboxEndpoint : productionEndpoint;
    }
    std::string AttributionEndPoint() const { return AnalyticsEndpoint() + "/id-mapping"; }
};

/// Sends play events to a collector: the installation, each session, what the game reports and what was paid.
/// A session continues if the player comes back soon.
class GAnalytics : public Object {
public:
    using Values = IAnalyticsService::Values;

    explicit GAnalytics(GAConfig config);
    void TrackEvent(const std::string& name, const Values& parameters);
    void TrackRevenue(int amount, const Values& parameters);
    Json CreateServerRevenueEvent(int amount, const Values& parameters) const;
    /// Reports which advert brought the player. False if that has not arrived: it isn't tried again.
    Task<bool> TrackAttribution(std::string attributionId, std::string idfa);
    bool HasPendingEvents() const { return m_buffer->HasPendingEvents(); }
    /// Deletes the data on the device; nothing is collected from then on.
    void DestroyAnalyticsData();

    GAConfig config;

private:
    explicit GAnalytics(GAConfig config, Crypter crypter);
    static Crypter MakeCrypter();
    void Debug(const char* text) const;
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
