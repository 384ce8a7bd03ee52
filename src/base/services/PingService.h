#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Task.h"
#include "services/IPingService.h"

/// Reports once a minute that a new player is there, during the first week after the game was installed.
/// Stops when that is switched off.
/// Given; nothing in the game uses it.
class PingService : public AbstractService, public IPingService {
public:
    // In milliseconds.
    static constexpr double SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR,
                            SERVICE_LIFETIME = 7 * DAY;
    static constexpr const char *INSTALL_TIMESTAMP = "ping_install_timestamp", *EVENT_TYPE_KEY = "type",
                                *EVENT_TYPE_VALUE = "ping";

    void Start() override;
    void Destroy() override { ++m_round; }
    /// The next report comes after this time.
    void SetInterval(double milliseconds) override;

private:
    Task<> Ping(double seconds, int round);

    int m_round = 0;  // a later round ends the earlier ones
};
