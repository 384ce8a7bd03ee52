#pragma once
#include <string>

/// Who the player is to the service framework, whatever account is signed in.
struct IUserService {
    virtual ~IUserService() = default;
    /// Made once, at the first start; there also for who asks before the service has started.
    virtual const std::string& GetUserID() = 0;
    virtual bool IsFirstInstall() const = 0;
    /// For advertisements; empty, as this device gives none away.
    virtual std::string GetIDFA() const = 0;
    virtual std::string GetDeviceID() const = 0;  // the same on every device
};
