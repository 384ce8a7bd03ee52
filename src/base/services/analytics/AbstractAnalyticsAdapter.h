#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Shared.h"
#include "foundation/logging/ZoLogger.h"
#include "services/IAnalyticsService.h"

/// How a value is read from the context: it must exist; it may be null.
ENUM(ConfigOptions, None = 0, Required = 1, Nullable = 2)

/// Passes the game's reports on to a collector, and decides what leaves the device. Reports that an adapter
/// doesn't override are ignored. It sets itself ready when it wakes or starts.
class AbstractAnalyticsAdapter : public Object {
public:
    using Values = IAnalyticsService::Values;

    virtual std::string GetImplementationId() const = 0;
    virtual void SetService(IAnalyticsService* service) { m_service = service; }
    IAnalyticsService* GetService() const { return m_service; }
    virtual void Awake() {}
    virtual void Start() {}
    virtual void Destroy() {}
    bool IsReady() const { return m_isReady; }

    virtual void TrackEvent(const std::string& /*event*/, const Values&) {}
    virtual void TrackRevenue(int /*amount*/, const Values&) {}
    virtual Json CreateServerRevenueEvent(int /*amount*/, const Values&) { return {}; }
    virtual void MissionEvent(const std::string& /*id*/, bool /*isStart*/) {}
    virtual void MissionFail(const std::string& /*id*/, const std::string& /*reason*/) {}
    virtual void SetUserId(const std::string&) {}
    virtual bool HasPendingEvents() const { return false; }
    virtual void DestroyAnalyticsData() {}
    /// A value that each report carries, read when the report is sent.
    virtual void AddConfigFromContext(const std::string& /*key*/, Callback<std::string()>) {}
    virtual void RemoveConfigFromContext(const std::string& /*key*/) {}

    static bool CheckOption(ConfigOptions options, ConfigOptions option) {
        return (int(options) & int(option)) == int(option);
    }

protected:
    /// Reads a setting of the context "AnalyticsService". A missing one leaves the target unchanged; false,
    /// with a line in the log, if it is required or has the wrong type.
    template <class T>
    bool SetConfigFromContext(T& target, std::string_view contextKey, ConfigOptions options) const {
        T value{};
        switch (ReadConfig(contextKey, TypeOf<T>(), &value, options)) {
            case Found::Value: target = std::move(value); return true;
            case Found::Nothing: return true;
            case Found::Fault: break;
        }
        return false;
    }
    LogWriter Logger() const;  // named after the adapter's own type

    bool m_isReady = false;

private:
    enum class Found { Value, Nothing, Fault };
    Found ReadConfig(std::string_view key, const TypeInfo& type, void* value, ConfigOptions options) const;

    IAnalyticsService* m_service = nullptr;  // the adapter's owner
};
