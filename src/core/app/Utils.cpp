#include "core/app/Utils.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "board/grid/Board.h"
#include "core/app/GlobalDefine.h"
#include "core/services/ServiceLocator.h"
#include "devtools/SROptions.h"
#include "engine/core/Log.h"
#include "engine/files/Preferences.h"
#include "engine/net/Http.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeSdk.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"

namespace {
constexpr const char* InstallTimeKey = "fen_install_time";
struct Review {
    bool isOn = false;
};

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (;;) {
        size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

Task<std::optional<std::string>> Ask(std::string path) {
    HttpAnswer answer = co_await SendHttp(
        {.url = Utils::AppendURLWithCommonParams(GameServer::AddressOf(path)), .timeout = 20});
    if (answer.status != 200) co_return std::nullopt;
    co_return answer.body;
}
/// The same, with an empty answer as none.
Task<std::optional<std::string>> AskFilled(std::string path) {
    auto body = co_await Ask(path);
    if (body && body->empty()) body.reset();
    co_return body;
}
}  // namespace

int Utils::GetProcessorCount() {
    return std::clamp(Device::ProcessorCount() - 1, 1, 5);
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

int Utils::CompareAppVersions(std::string_view a, std::string_view b) {
    auto parse = [](std::string_view version) {
        std::vector<int> numbers;
        for (const std::string& part : Split(version.empty() ? Build::Version() : version, '.'))
            numbers.push_back(Parse<int>(part));
        if (numbers.size() < 2 || numbers.size() > 4)
            throw FormatError("no version: " + std::string(version));
        return numbers;
    };
    std::vector<int> first = parse(a), second = parse(b);
    return first < second ? -1 : first > second;
}

std::string Utils::AppendURLWithCommonParams(const std::string& address) {
    std::string language = Localization::LanguageCode();
    std::string platform = "ChinaAndroid_" + NativeSdk::Call("GetChannelName").AsText();
    return Format(
        "{0}?version={1}&language={2}&req_language={3}&req_channel={4}&platform={5}&hardCode={6}&dev={7}",
        address, Build::Version(), language, language, platform, platform,
        GlobalDefine::Get().hardVersionCode, ToText(GameDebugHelper::S().isEventDevelopMode));
}

Task<std::optional<std::vector<std::string>>> Utils::CheckNoticeStatus() {
    auto body = co_await AskFilled("/mvc/notice/check");
    if (!body) co_return std::nullopt;
    co_return Split(*body, ':');
}

Task<std::optional<std::vector<Utils::EventWorldMapDef>>> Utils::CheckWorldMapEvent() {
    auto body = co_await AskFilled("/mvc/version/CheckWorldMapEvent");
    if (!body) co_return std::nullopt;
    std::vector<EventWorldMapDef> events;
    for (const std::string& item : Split(*body, '|')) {
        std::vector<std::string> parts = Split(item, ':');
        if (parts.size() != 3) continue;
        auto start = TryParse<int64_t>(parts[1]), end = TryParse<int64_t>(parts[2]);
        if (start && end) events.push_back({parts[0], *start, *end});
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
    auto store = []() -> IPersistencyService* {
        ServiceLocator& services = ServiceLocator::Instance();
        return services.HasService<IPersistencyService>() ? &services.GetService<IPersistencyService>()
                                                          : nullptr;
    };
    if (store() && store()->GetBool(key)) co_return false;
    auto body = co_await AskFilled("/mvc/version/IsReview");
    if (body == "false") {
        if (store()) store()->SetBool(key, true);
        co_return false;
    }
    Static<Review>().isOn = body == "true";
    co_return true;
}

bool Utils::IsInReview() {
    return Static<Review>().isOn || GameDebugHelper::S().IsInReview;
}

int64_t Utils::GetNowStamp() {
    return DateTime::UtcNow().ToUnixSeconds();
}

int64_t Utils::GetNextDayStamp() {
    return DateTime::Now().Date().AddDays(1).ToUnixSeconds();
}

std::vector<Vector3> Utils::GetPositionListRound(Vector3 start, float distance, float count,
                                                 bool includeStart) {
    std::vector<Vector3> places;
    if (includeStart) places.push_back(start);
    for (int k = 0; float(k) < count; ++k) {
        float angle = 2 * std::numbers::pi_v<float> / count * float(k);
        places.push_back(
            {start.x - std::sin(angle) * distance, start.y + std::cos(angle) * distance, start.z});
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

std::vector<Vector3> Utils::GetPositionLine(int startX, int startY, int rowLength, int count) {
    int width = rowLength == 0 ? count : std::max(rowLength, 1);
    std::vector<Vector3> places;
    for (int i = 0; i < count; ++i)
        places.push_back(Board::MapGridToWorld(float(startX + i % width), float(startY - i / width)) +
                         Vector2{0.15f, 0});
    return places;
}

void Utils::OpenFablecrestStorePage() {
    LogInfo("Opening app store page.");
}
