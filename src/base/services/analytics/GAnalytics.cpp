#include "services/analytics/GAnalytics.h"

#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "engine/platform/Device.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Hashes.h"
#include "foundation/TimeStamp.h"

namespace {
constexpr const char* k_sdkVersion = "2.0.1";
constexpr int64_t k_IS_NEW_SESSION_AFTER_SECS = 300;
constexpr const char *k_installSent = "installSent", *k_index = "lastSessionIndex",
                     *k_start = "lastSessionStartTime", *k_end = "lastSessionEndTime";

std::string PathOf(const char* name) {
    return Files::Join(Places::Data(), name);
}
int64_t Now() {
    return int64_t(TimeStamp().Seconds());
}

/// "-03:30:00"
std::string Timezone() {
    DateTime utc = DateTime::UtcNow();
    auto offset = int(utc.ToLocal().WithKind(DateTime::Kind::Utc).SecondsSince(utc));
    int size = std::abs(offset);
    return Format("{0}{1:00}:{2:00}:{3:00}", offset < 0 ? "-" : "", size / 3600, size / 60 % 60, size % 60);
}
}  // namespace

/// Each installation has its own key, which nobody else can read.
Crypter GAnalytics::MakeCrypter() {
    std::string path = PathOf("quill_analytics_key"), key = Files::TryRead(path).value_or("");
    if (key.size() != 64) {
        key = Sha256Text(NewGuid() + NewGuid() + NewGuid());
        Files::Replace(path, key, 0600);
    }
    return Crypter(key.substr(0, 32), Crypter::fromHexString(key.substr(32)));
}

GAnalytics::GAnalytics(GAConfig config) : GAnalytics(std::move(config), MakeCrypter()) {}

GAnalytics::GAnalytics(GAConfig given, Crypter crypter)
    : config(std::move(given)),
      m_store(PathOf("quill_analytics_store"), crypter),
      m_buffer(Make<EventBuffer>(PathOf("quill_analytics_buffer"), config.AnalyticsEndpoint(), crypter,
                                 config.bufferType)) {
    Debug("Initializing Quill Analytics in DEBUG mode.");
    m_buffer->onAnswer = {
        this, [this](bool hasArrived) { hasArrived ? config.SetSDKOnline() : config.SetSDKOffline(); }};
    m_buffer->KickQueue();
    StartSession();
    if (!m_store.Has(k_installSent)) {
        TrackInstall();
        m_store.Set(k_installSent, true);
        m_store.Write();
    }
    TrackLogin();
    App::Paused().Add({this, &GAnalytics::OnPaused});
    App::Quitting().Add({this, [this] { OnPaused(true); }});
}

// ---- Sessions ----

void GAnalytics::StartSession() {
    bool goesOn = m_store.GetLong(k_start) && Now() - m_store.GetLong(k_end) < k_IS_NEW_SESSION_AFTER_SECS;
    if (!goesOn) {
        m_store.Set(k_index, m_store.GetLong(k_index) + 1);
        m_store.Set(k_start, Now());
    }
    m_store.Write();
}
void GAnalytics::EndSession() {
    m_store.Set(k_end, Now());
    m_store.Write();
}
void GAnalytics::OnPaused(bool isPaused) {
    if (m_isDestroyed || isPaused == std::exchange(m_isPaused, isPaused)) return;
    if (isPaused) return EndSession();
    int64_t ended = m_store.GetLong(k_index);
    StartSession();
    if (m_store.GetLong(k_index) == ended) return;
    LogInfo("Session is a new session, tracking new login.");
    TrackLogin();
}

// ---- Events ----

void GAnalytics::Debug(const char* text) const {
    if (config.Mode == GAMode::DEBUG) LogInfo(text);
}

Json GAnalytics::Event(const char* type, Json details, const Values& parameters) const {
    Json payload = Json::MakeObject();
    for (const auto& [key, value] : parameters) payload.Set(key, value);
    for (const auto& [key, value] : config.PayloadAdditions)
        if (payload.Has(key))
            LogWarning("Key collusion on key: " + key +
                       " . Ignoring payload addition, continue with parameter provided.");
        else
            payload.Set(key, value());
    payload.Set("o", config.isSDKOnline);
    payload.Set("t", std::to_string(Now()));
    return Json::MakeObject({{"t", Now()},
                             {"u", config.UserUniqueId},
                             {"a", config.ApplicationId},
                             {"e", type},
                             {"s", Json::MakeObject({{"i", "index"}, {"st", "stime"}})},
                             {"d", std::move(details)},
                             {"p", std::move(payload)}});
}

void GAnalytics::TrackInstall() {
    Debug("Tracking install.");
    m_buffer->Send(Event("i",
                         Json::MakeObject({{"idfa_gaid", config.IDFA},
                                           {"device", Device::Model()},
                                           {"os", Device::OperatingSystem()},
                                           {"app_version", config.ApplicationVersion},
                                           {"tz", Timezone()}}),
                         {}));
}
void GAnalytics::TrackLogin() {
    Debug("Tracking login.");
    m_buffer->Send(Event(
        "l", Json::MakeObject({{"app_version", config.ApplicationVersion}, {"sdk_version", k_sdkVersion}}),
        {}));
}
void GAnalytics::TrackEvent(const std::string& name, const Values& parameters) {
    if (m_isDestroyed) return;
    Debug("Tracking Event.");
    m_buffer->Send(
        Event("c", Json::MakeObject({{"ev", name}, {"app_version", config.ApplicationVersion}}), parameters));
}

namespace {
Json Revenue(int amount, const GAConfig& config) {
    return Json::MakeObject({{"amount", std::to_string(amount)}, {"app_version", config.ApplicationVersion}});
}
}  // namespace

void GAnalytics::TrackRevenue(int amount, const Values& parameters) {
    if (m_isDestroyed) return;
    Debug("Tracking Revenue.");
    m_buffer->Send(Event("r", Revenue(amount, config), parameters));
}
Json GAnalytics::CreateServerRevenueEvent(int amount, const Values& parameters) const {
    if (m_isDestroyed) return {};
    Debug("Creating Server Revenue Event.");
    return Event("s", Revenue(amount, config), parameters);
}

Task<bool> GAnalytics::TrackAttribution(std::string attributionId, std::string idfa) {
    if (m_isDestroyed) co_return false;
    Debug("Tracking Attribution.");
    Json event =
        Event("c", Json::MakeObject({{"ev", "id_mapping"}, {"app_version", config.ApplicationVersion}}),
              {{"adid", attributionId}, {"idfa", idfa}, {"platform", "android"}});
    bool hasArrived = co_await EventBuffer::Post(config.AttributionEndPoint(), event);
    Debug(hasArrived ? "Attribution sending results in success." : "Attribution sending results in fail.");
    co_return hasArrived;
}

void GAnalytics::DestroyAnalyticsData() {
    m_isDestroyed = true;
    m_buffer->Destroy();
    m_store.Delete();
    Files::Delete(PathOf("quill_analytics_key"));
}
