#pragma once
#include <set>
#include <string>

#include "engine/core/Json.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// Tells the game's maker which device is playing, whose account that is, and what was bought. A purchase
/// stays on the device until its report has arrived.
class SDKAnalytics : public Object {
public:
    /// Registers the device. Later calls repeat it with the app and channel of the first; false
    /// if no number came back.
    Task<bool> Init(int appId, std::string channel);
    /// Dropped if the device can't be registered.
    Task<> SetUserId(std::string accountId);
    Task<> Pay(std::string orderId, std::string itemName, int cents, std::string currency);

    /// Identifies the device to collectors. It can't be turned back into the id that the game's server knows.
    static std::string GetDeviceId();

private:
    Task<bool> UploadData();
    Task<> RestorePayReports(int userId);

    int m_appId = 0, m_userId = -1;
    std::string m_channel;
    std::set<std::string> m_underWay;  // orders whose report is under way
};
