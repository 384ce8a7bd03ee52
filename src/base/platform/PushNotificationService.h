#pragma once
#include <string>

#include "core/services/AbstractService.h"
#include "engine/core/Log.h"

/// Notifications from the device while the game is closed. Desktops have none.
struct IPushNotification {
    virtual ~IPushNotification() = default;
    virtual void Register() = 0;
    virtual bool IsRegistered() const = 0;
    virtual bool IsAvailable() const = 0;
    virtual bool HasPermission() const = 0;
    virtual std::string GetToken() const = 0;  // where notifications for this device go; empty for nowhere
};

class PushNotificationService : public AbstractService, public IPushNotification {
public:
    void Register() override { LogInfo("[PushService] [Mock] Registering for push notification"); }
    bool IsRegistered() const override { return false; }
    bool IsAvailable() const override { return false; }
    bool HasPermission() const override { return true; }
    std::string GetToken() const override { return ""; }
};
