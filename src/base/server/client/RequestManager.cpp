#include "server/client/RequestManager.h"

#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>

#include <algorithm>

#include "core/app/SROptions.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/net/Http.h"
#include "engine/text/Codecs.h"
#include "engine/text/Format.h"
#include "server/client/SmapleHandle.h"
#include "server/messages/consts.pb.h"

namespace {
constexpr double k_timeout = 20, k_transferTimeout = 60;  // seconds
constexpr size_t k_longestMessage = 4 << 20;              // a message is read between two frames
constexpr size_t k_longestToken = 4096;

TextPairs Headers(std::string_view path) {
    const RequestManager& manager = RequestManager::Instance();
    TextPairs headers = {{"Version", manager.Version}};
    if (manager.Token.empty())
        LogError("RequestManager Token is null" + (path.empty() ? "" : " " + WithoutQuery(path)));
    else
        headers.emplace_back("Authorization", "Bearer " + manager.Token);
    return headers;
}

std::string Since(double start) {
    return "  " + std::to_string(int((Time::Reading() - start) * 1000)) + "ms";
}

Task<Outcome<std::string>> SendPost(std::string url, std::string body) {
    std::string shown = WithoutQuery(url);
    TextPairs headers = Headers(shown);
    headers.emplace_back("Content-Type", "application/proto");
    double start = Time::Reading();
    HttpAnswer answer = co_await SendHttp({.url = std::move(url),
                                           .headers = std::move(headers),
                                           .timeout = k_timeout,
                                           .largestAnswer = k_longestMessage,
                                           .body = std::move(body)});
    Outcome<std::string> outcome;
    if (!answer.error) {
        LogInfo("HTTP POST success: " + shown + Since(start));
        co_await RequestManager::HoldBack();
        outcome.answer = std::move(answer.body);
    } else if (!answer.HasCome()) {
        LogWarning(Format("HTTP POST timeout:url={0} err={1}", shown, *answer.error));
        outcome.error = "timeout";
    } else {
        LogWarning(Format("HTTP POST failed:url={0} err={1} ret={2}", shown, *answer.error, answer.body));
        outcome.error = answer.body.empty() ? *answer.error : answer.body;
    }
    co_return outcome;
}

/// For the log, which must never contain a proof of payment.
std::string Shown(const RequestManager::Message& request) {
    std::unique_ptr<RequestManager::Message> shown(request.New());
    shown->CopyFrom(request);
    if (const auto* secret = shown->GetDescriptor()->FindFieldByName("receipt"))
        shown->GetReflection()->ClearField(shown.get(), secret);
    std::string json;
    (void)google::protobuf::util::MessageToJsonString(*shown, &json);
    return request.GetTypeName() + " " + json;
}

Task<Outcome<std::string>> SendMessagePost(std::string url, std::string body, std::string shown) {
    auto outcome = co_await SendPost(std::move(url), std::move(body));
    LogInfo(shown);
    if (outcome.answer) LogInfo("the answer's length: " + std::to_string(outcome.answer->size()));
    co_return outcome;
}

Task<Outcome<std::string>> SendGet(std::string path) {
    double start = Time::Reading();
    HttpAnswer answer = co_await SendHttp({.url = RequestManager::Instance().Host + path,
                                           .headers = Headers(path),
                                           .timeout = k_timeout,
                                           .largestAnswer = k_longestMessage});
    Outcome<std::string> outcome;
    if (answer.error) {
        LogWarning("HTTP GET failed: " + path + "  " + *answer.error + "  " + answer.body);
        outcome.error = std::move(answer.body);
    } else {
        LogInfo("HTTP GET success: " + path + Since(start));
        co_await RequestManager::HoldBack();
        outcome.answer = std::move(answer.body);
    }
    co_return outcome;
}

Task<Outcome<RequestManager::File>> Transfer(std::string api, HttpRequest request) {
    request.timeout = k_transferTimeout;
    HttpAnswer answer = co_await SendHttp(std::move(request));
    Outcome<RequestManager::File> outcome;
    if (answer.error) {
        LogWarning("HTTP upload failed: " + *answer.error);
        RequestManager::Notice(api, answer.body);
        outcome.error = std::move(answer.body);
    } else {
        co_await RequestManager::HoldBack();
        auto path = answer.Header("path");
        outcome.answer = {std::move(answer.body), std::move(path)};
    }
    co_return outcome;
}

Task<Outcome<RequestManager::File>> Download(HttpRequest request) {
    LogInfo("DownloadFile: " + request.url);
    auto outcome = co_await Transfer("DownloadFile", std::move(request));
    if (auto& file = outcome.answer)
        LogInfo("DownloadFile:" + file->path.value_or("") + " len:" + std::to_string(file->bytes.size()));
    co_return outcome;
}

Task<Outcome<std::string>> Login(std::string url) {
    auto outcome = co_await SendPost(std::move(url), "");
    if (outcome.answer && outcome.answer->empty()) outcome.answer.reset();
    if (outcome.answer && !RequestManager::IsToken(*outcome.answer))
        outcome = {{}, RequestManager::k_unreadable};
    co_return outcome;
}
}  // namespace

std::string RequestManager::AddressOf(std::string_view route, const Message& request) const {
    return Host + "/" + std::string(route) + "/" + request.GetTypeName();
}
Task<Outcome<std::string>> RequestManager::Post(std::string url, const Message& request) {
    LogInfo(request.GetTypeName());
    return SendMessagePost(std::move(url), request.SerializeAsString(), Shown(request));
}
Task<Outcome<std::string>> RequestManager::SendHttpGetRequest(std::string path) const {
    return SendGet(std::move(path));
}

Task<Outcome<RequestManager::File>> RequestManager::UploadBody(std::string file, const Message& description,
                                                               Progress progress) const {
    std::string json;
    (void)google::protobuf::util::MessageToJsonString(description, &json);
    HttpRequest request{.url = Host + "/obj/uploadBody", .headers = Headers(""), .body = std::move(file)};
    request.headers.emplace_back("JsonData", std::move(json));
    request.onUpload = std::move(progress);
    return Transfer("uploadBody", std::move(request));
}

Task<Outcome<RequestManager::File>> RequestManager::DownloadFile(std::string_view id,
                                                                 std::string_view fileName,
                                                                 Progress progress) const {
    std::string url = Host + "/obj/download?id=" + QueryValue(id) + "&fileName=" + QueryValue(fileName);
    return Download({.url = std::move(url), .headers = Headers(""), .onDownload = std::move(progress)});
}

Task<Outcome<std::string>> RequestManager::PlatformLogin(std::string_view platform,
                                                         std::string_view credentials) const {
    return Login(Host + "/sdk/" + std::string(platform) + "/login?token=" + EscapeUrl(credentials));
}

bool RequestManager::IsToken(std::string_view text) {
    return !text.empty() && text.size() <= k_longestToken &&
           std::ranges::all_of(text, [](char c) { return c > ' ' && c <= '~'; });
}

std::string RequestManager::QueryValue(std::string_view value) {
    std::string escaped;
    for (char c : value)
        if (c == ' ' || c == '#' || c == '&' || uint8_t(c) >= 0x80)
            escaped += c == ' ' ? "%20" : EscapeUrl({&c, 1});
        else
            escaped += c;
    return escaped;
}

Task<> RequestManager::HoldBack() {
    const SROptions& options = SROptions::S();
    bool isLagging = GameDebugHelper::S().isDebugMode && options.NetworkLag;
    float seconds = isLagging ? options.NetWorkLagTime : Instance().DelayTime;
    if (seconds <= 0) co_return;
    LogInfo("网络延迟...");
    co_await Delay(seconds);
}

void RequestManager::Notice(std::string api, std::string error) {
    pb::ErrorInfo info;
    info.set_api(std::move(api));
    info.set_msg(std::move(error));
    SmapleHandle::Notice(info);
}
