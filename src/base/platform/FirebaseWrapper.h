#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"

/// Values that a service could change in a released game. There is no service here, so each keeps its
/// default. (Failure reports go through `CrashReports`.)
/// Given; nothing in the game uses it.
struct IFirebase {
    virtual ~IFirebase() = default;
    virtual bool IsEnabled() const = 0;
    /// Says whether the service was ready within that many milliseconds.
    virtual void WaitCompleteOrTimeout(const Callback<void(bool isReady)>& callback, int64_t time) = 0;
    virtual void SetDefaultRemoteConfig(Map<std::string, Json> defaults) = 0;
    /// None if the value has no default.
    virtual void GetRemoteConfig(const std::string& key, const Callback<void(const Json&)>& callback) = 0;
    virtual std::string GetStatus() const = 0;  // empty if nothing is wrong
};

struct FirebaseWrapper {
    static IFirebase& Ins();
};
