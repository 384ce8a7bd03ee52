#include "server/client/SimpleHttpRequestMgr.h"

#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "engine/text/Codecs.h"
#include "server/client/GameServer.h"

Task<I2Update> SimpleHttpRequestMgr::CheckI2Update(std::string gameVersion, std::string storedVersion) {
    constexpr std::string_view k_begin = "true;";
    HttpRequest request{.url = GameServer::AddressOf("/obj/check_version_files"), .timeout = 10};
    request.form = TextPairs{{"hardCore", gameVersion}, {"ver", storedVersion}};
    HttpAnswer answer = co_await SendHttp(request);
    if (answer.error) LogWarning("检测I2Update错误 " + *answer.error);
    if (answer.error || !answer.body.starts_with(k_begin)) co_return I2Update();
    // "true;VERSION;" and the packed bytes
    size_t end = answer.body.find(';', k_begin.size());
    std::optional<std::string> payload;
    if (end != answer.body.npos) payload = UnpackLz4(std::string_view(answer.body).substr(end + 1));
    if (!payload) {
        LogWarning("检测I2Update 出现异常");
        co_return I2Update();
    }
    co_return I2Update{payload, answer.body.substr(k_begin.size(), end - k_begin.size())};
}
