#pragma once
#include <string>

/// Who the player is to the service framework, whatever account is signed in.
struct IUserService {
    virtual ~IUserService() = default;
    /// Made once, at the first start; there also for who asks before the service has started.
    virtual const std::string& GetUserID() = 0;
    virtual bool IsFirstInstall() const = 0;
};
