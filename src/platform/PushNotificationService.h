#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Log.h"

/// Notices of the device while the game is closed. A desktop has none.
struct IPushNotification {
    virtual ~IPushNotification() = default;
    virtual void Register() = 0;
    virtual bool IsAvailable() const = 0;
    virtual bool HasPermission() const = 0;
};

class PushNotificationService : public AbstractService, public IPushNotification {
public:
    void Register() override { LogInfo("[PushService] [Mock] Registering for push notification"); }
    bool IsAvailable() const override { return false; }
    bool HasPermission() const override { return true; }
};
