#pragma once
#include <string>

/// The player's identity for the service framework, whatever account is signed in.
struct IUserService {
    virtual ~IUserService() = default;
    /// Created once, at the first start; available even before the service has started.
    virtual const std::string& GetUserID() = 0;
    virtual bool IsFirstInstall() const = 0;
    /// For advertisements; empty, as this device doesn't provide one.
    virtual std::string GetIDFA() const = 0;
    virtual std::string GetDeviceID() const = 0;  // the same on every device
};
