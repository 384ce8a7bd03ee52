#include "core/app/Utils.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Waits.h"
#include "engine/core/WorkerPool.h"
#include "engine/files/Preferences.h"
#include "engine/net/Http.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/TimeStamp.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/PopupManager.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"

namespace {
constexpr const char* InstallTimeKey = "fen_install_time";
struct Review {
    bool isOn = false;
};

Task<std::optional<std::string>> Ask(std::string path) {
    HttpAnswer answer = co_await SendHttp(
        {.url = Utils::AppendURLWithCommonParams(GameServer::AddressOf(path)), .timeout = 20});
    if (answer.status != 200) co_return std::nullopt;
    co_await RequestManager::HoldBack();
    co_return answer.body;
}
/// The same, but an empty answer counts as none.
Task<std::optional<std::string>> AskFilled(std::string path) {
    auto body = co_await Ask(path);
    if (body && body->empty()) body.reset();
    co_return body;
}
}  // namespace

int Utils::GetProcessorCount() {
    return background::PoolSize();
}

void Utils::TryFirstInstall() {
    if (Preferences::GetInt(InstallTimeKey) != 0) return;
    Preferences::SetInt(InstallTimeKey, int(DateTime::UtcNow().ToUnixSeconds()));
    Preferences::Save();
}

std::string Utils::GetInstallTime() {
    int seconds = Preferences::GetInt(InstallTimeKey);
    return seconds ? DateTime::FromUnixSeconds(seconds).Text() : "未找到";
}

std::string Utils::GetPlatformName() {
    return "ChinaAndroid_" + HalyardBridge::Instance().GetChannelName();
}

std::string Utils::AppendURLWithCommonParams(const std::string& address) {
    std::string language = Localization::LanguageCode();
    std::string platform = GetPlatformName();
    return Format(
        "{0}?version={1}&language={2}&req_language={3}&req_channel={4}&platform={5}&hardCode={6}&dev={7}",
        address, Build::Version(), language, language, platform, platform,
        GlobalDefine::Get().hardVersionCode, ToText(GameDebugHelper::S().isEventDevelopMode));
}

Task<std::optional<std::vector<std::string>>> Utils::CheckNoticeStatus() {
    auto body = co_await AskFilled("/mvc/notice/check");
    if (!body) co_return std::nullopt;
    auto parts = Split(*body, ':');
    co_return std::vector<std::string>(parts.begin(), parts.end());
}

Task<std::optional<std::vector<Utils::EventWorldMapDef>>> Utils::CheckWorldMapEvent() {
    auto body = co_await AskFilled("/mvc/version/CheckWorldMapEvent");
    if (!body) co_return std::nullopt;
    std::vector<EventWorldMapDef> events;
    for (std::string_view item : Split(*body, '|')) {
        auto parts = Split(item, ':');
        if (parts.size() != 3) continue;
        auto start = TryParse<int64_t>(parts[1]), end = TryParse<int64_t>(parts[2]);
        if (!start || !end) co_return std::nullopt;  // the rest may be wrong too
        events.push_back({std::string(parts[0]), *start, *end});
    }
    co_return events;
}

Task<std::optional<std::string>> Utils::RequestTimeBundleDefinition() {
    return AskFilled("/mvc/version/QueryTimedBundle");
}

Task<std::optional<std::string>> Utils::CheckRewardVideo() {
    return Ask("/mvc/version/CheckRewardVideo");
}

Task<bool> Utils::CheckInReview() {
    std::string key = "ReviewComplete_" + Build::Version();
    auto store = [] { return ServiceLocator::Instance().TryGetService<IPersistencyService>(); };
    if (store() && store()->GetBool(key)) {
        LogInfo("通过审核不需要请求");
        co_return false;
    }
    auto body = co_await AskFilled("/mvc/version/IsReview");
    if (body == "false") {
        if (store()) store()->SetBool(key, true);
        co_return false;
    }
    Static<Review>().isOn = body == "true";
    co_return true;
}

std::string Utils::GetReviewURL() {
    return AppendURLWithCommonParams(GameServer::AddressOf("/mvc/version/IsReview"));
}

bool Utils::IsInReview_Android() {
    return Static<Review>().isOn || GameDebugHelper::S().IsInReview;
}

int64_t Utils::GetNowStamp() {
    return int64_t(TimeStamp().Seconds());
}

int64_t Utils::GetNextDayStamp() {
    return DateTime::Now().Date().AddDays(1).ToUnixSeconds();
}

std::vector<Vector3> Utils::GetPositionListRound(Vector3 start, float distance, float count,
                                                 bool includeStart) {
    std::vector<Vector3> places;
    if (includeStart) places.push_back(start);
    for (int k = 0; float(k) < count; ++k) {
        places.push_back(start + ApplyRotation2Vector({0, distance, 0}, 360 / count * float(k)));
    }
    return places;
}

std::vector<Vector3> Utils::GetPositionListRound(Vector3 start, const std::vector<float>& distances,
                                                 const std::vector<float>& counts, bool includeStart) {
    std::vector<Vector3> places;
    if (includeStart) places.push_back(start);
    for (size_t ring = 0; ring < counts.size(); ++ring)
        for (Vector3 place : GetPositionListRound(start, distances.at(ring), counts[ring], false))
            places.push_back(place);
    return places;
}

Vector3 Utils::ApplyRotation2Vector(Vector3 vector, float degrees) {
    float angle = degrees * std::numbers::pi_v<float> / 180, sin = std::sin(angle), cos = std::cos(angle);
    return {vector.x * cos - vector.y * sin, vector.x * sin + vector.y * cos, vector.z};
}

Task<bool> Utils::WaitTaskCompleteOrTimeout(Task<> task, int milliseconds) {
    co_return co_await WhenAny(task, Delay(milliseconds / 1000.0)) == 0;
}

void Utils::ShowLoadingInfo(std::string_view text) {
    PopupManager::ShowLoadingPanel(text);
}
void Utils::HideLoadingInfo() {
    PopupManager::HideLoadingPanel();
}

void Utils::TryThrowException(std::string_view text) {
    CrashReports::Custom("DebugException", text, StackText());
}
