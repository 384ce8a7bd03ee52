#include "server/client/SimpleHttpRequestMgr.h"

#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "engine/text/Codecs.h"
#include "engine/text/Numbers.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"

namespace {
Task<int> AskBuild(std::string url) {
    HttpAnswer answer = co_await SendHttp({.url = std::move(url), .timeout = 10});
    if (answer.error) LogWarning("the newest build is not known: " + *answer.error);
    co_return answer.status == 200 ? TryParse<int>(answer.body).value_or(0) : 0;
}

Task<std::optional<std::string>> AskConfig(std::string url) {
    constexpr size_t k_longest = 1 << 20;  // an answer is read between two frames
    HttpAnswer answer = co_await SendHttp({.url = std::move(url), .timeout = 30, .largestAnswer = k_longest});
    if (!answer.error) co_return answer.body;
    LogWarning("there are no remote settings: " + *answer.error);
    co_return std::nullopt;
}

Task<SimpleHttpRequestMgr::Translation> AskTranslation(HttpRequest request) {
    constexpr std::string_view k_isNewer = "true;";
    HttpAnswer answer = co_await SendHttp(std::move(request));
    if (answer.error) LogWarning("检测I2Update错误" + *answer.error);
    if (answer.error || !answer.body.starts_with(k_isNewer)) co_return {};

    std::string_view rest = std::string_view(answer.body).substr(k_isNewer.size());
    size_t end = rest.find(';');
    auto data = end == rest.npos ? std::nullopt : UnpackLz4(rest.substr(end + 1));
    if (!data) {
        LogWarning("检测I2Update 出现异常");
        co_return {};
    }
    co_return {.data = std::move(data), .version = std::string(rest.substr(0, end))};
}
}  // namespace

std::string SimpleHttpRequestMgr::AddressOf(std::string_view path) const {
    return m_host.empty() ? GameServer::AddressOf(path) : m_host + std::string(path);
}

Task<int> SimpleHttpRequestMgr::GetServerBuildVersionByChannel(std::string_view channel) const {
    return AskBuild(AddressOf("/mvc/GameVersion.php?channel=") + RequestManager::QueryValue(channel));
}
Task<std::optional<std::string>> SimpleHttpRequestMgr::QueryGameConfig() const {
    return AskConfig(AddressOf("/obj/load_json?name=GameSettings.asset"));
}
Task<SimpleHttpRequestMgr::Translation> SimpleHttpRequestMgr::CheckI2Update(std::string version,
                                                                            std::string localVer) const {
    return AskTranslation(
        {.url = AddressOf("/obj/check_version_files"),
         .timeout = 10,
         .form = TextPairs{{"hardCore", std::move(version)}, {"ver", std::move(localVer)}}});
}
