#include "services/analytics/SDKAnalytics.h"

#include "core/app/Deployment.h"
#include "engine/core/Errors.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Preferences.h"
#include "engine/net/Http.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Hashes.h"
#include "server/client/GameServer.h"

namespace {
constexpr const char *k_version = "1.1.2", *k_tag = "SDKAnalytics",
                     *k_queueKey = "_sdk_analytics_restore_pay_report";
constexpr int k_targetApi = 2;
constexpr double k_pauseBeforeUserId = 2, k_pauseBeforeRestore = 3;  // seconds
constexpr double k_patience = 60;  // seconds until an unanswered request is given up

std::string Url(const char* path) {
    return GameServer::AddressOf(Deployment::Get().measures) + path;
}
HttpRequest Post(const char* path, const Json& body) {
    return {.url = Url(path),
            .headers = {{"Content-Type", "application/json;charset=utf-8"}},
            .timeout = k_patience,
            .largestAnswer = 64 << 10,
            .body = body.Text()};
}

/// Whether it was delivered; also logs it.
bool Told(const char* what, const HttpAnswer& answer) {
    bool isDelivered = answer.status / 100 == 2 && !answer.error;
    if (isDelivered)
        LogInfo(std::string(what) + " Info: " + answer.body);
    else
        LogError(Format("{0} Error: Code={1} ErrorStr={2} Msg={3}", what, answer.status,
                        answer.error.value_or(""), answer.body));
    return isDelivered;
}

// ---- Purchases that weren't reported yet ----

Json ReadQueue() {
    Json queue;
    try {
        queue = Json::Parse(Preferences::GetText(k_queueKey, "[]"));
    } catch (const Error& error) {
        LogError(std::string("ToObject Error: ") + error.what());
    }
    return queue.IsArray() ? queue : Json::MakeArray();
}
void KeepQueue(const Json& queue) {
    Preferences::SetText(k_queueKey, queue.Text());
    Preferences::SaveSoon();
}
Json Without(Json queue, const std::set<std::string>& orders) {
    std::erase_if(queue.Items(),
                  [&](const Json& report) { return orders.contains(report["order_id"].AsText()); });
    return queue;
}
}  // namespace

std::string SDKAnalytics::GetDeviceId() {
    return Md5Text("analytics " + Device::Id());
}

Task<bool> SDKAnalytics::Init(int appId, std::string channel) {
    if (!m_appId) {
        LogInfo(std::string("SDKAnalytics Init: Ver= ") + k_version);
        m_appId = appId;
        m_channel = channel;
    }
    Json device;
    try {
        device = Json::MakeObject({{"app_id", m_appId},
                                   {"device_id", GetDeviceId()},
                                   {"device_id2", GetDeviceId()},
                                   {"channel", m_channel},
                                   {"version", Build::Version()},
                                   {"pkg_name", "hallowfen"},
                                   {"sdk_ver", k_version},
                                   {"region", Device::Locale()},
                                   {"anid", ""},
                                   {"brand", Device::Brand()},
                                   {"model", Device::Model()},
                                   {"os_ver", Device::OperatingSystem()},
                                   {"target_api", k_targetApi}});
    } catch (...) {
        ReportCaughtError("SDKAnalytics Init: 初始化错误,请检查aar或.m文件");
        co_return false;
    }
    HttpAnswer answer = co_await SendHttp(Post("/api/user/init", device));
    if (!Told("InitProxy", answer)) co_return false;
    Json data;
    try {
        data = Json::Parse(answer.body)["data"];
    } catch (const Error& error) {
        LogError(std::string("GetResponseData Error: ") + error.what());
    }
    m_userId = int(data["id"].AsInt(-1));
    if (m_userId <= 0) {
        LogError(Format("{0} InitDone: 初始化内部错误 {1} {2}", k_tag, m_userId, data["msg"].AsText()));
        co_return false;
    }
    RestorePayReports(m_userId).Forget();
    co_return true;
}

/// Nothing can be reported about a device without a number.
Task<bool> SDKAnalytics::UploadData() {
    if (!m_appId) {
        LogWarning("SDKAnalytics UploadData: 未初始化数据,请先调用Init");
        co_return false;
    }
    if (m_userId > 0) co_return true;
    LogWarning(Format("{0} UploadData: 获取UserID={1},自动调用Init", k_tag, m_userId));
    co_return co_await Init(m_appId, m_channel);
}

Task<> SDKAnalytics::SetUserId(std::string accountId) {
    if (!co_await UploadData()) co_return;
    Json report =
        Json::MakeObject({{"user_id", m_userId}, {"login_user_id", accountId}, {"target_api", k_targetApi}});
    co_await DelayUnscaled(k_pauseBeforeUserId);
    Told("SetUserIdProxy", co_await SendHttp(Post("/api/user/set_user_id", report)));
}

Task<> SDKAnalytics::Pay(std::string orderId, std::string itemName, int cents, std::string currency) {
    if (!m_underWay.insert(orderId).second) co_return;
    Json report = Json::MakeObject({{"user_id", m_userId},
                                    {"version", Build::Version()},
                                    {"order_id", orderId},
                                    {"item_name", itemName},
                                    {"price", cents},
                                    {"currency", currency},
                                    {"target_api", k_targetApi}});
    // Saved first, as the game may end before an answer comes.
    Json queue = Without(ReadQueue(), {orderId});
    queue.Add(report);
    KeepQueue(queue);
    if (co_await UploadData()) {
        report.Set("user_id", m_userId);
        if (Told("PayProxy", co_await SendHttp(Post("/api/product/pay_report", report))))
            KeepQueue(Without(ReadQueue(), {orderId}));
    }
    m_underWay.erase(orderId);
}

Task<> SDKAnalytics::RestorePayReports(int userId) {
    co_await DelayUnscaled(k_pauseBeforeRestore);
    Json batch = Without(ReadQueue(), m_underWay);
    if (batch.Count() == 0) co_return;
    std::set<std::string> orders;
    for (Json& report : batch.Items()) {
        report.Set("user_id", userId);
        orders.insert(report["order_id"].AsText());
    }
    m_underWay.insert(orders.begin(), orders.end());
    HttpAnswer answer = co_await SendHttp(Post("/api/product/restore_pay_report", batch));
    // Status 500 means that the collector refuses them for good.
    if (Told("PayRecoveryProxy", answer) || answer.status == 500) KeepQueue(Without(ReadQueue(), orders));
    for (const std::string& order : orders) m_underWay.erase(order);
}
