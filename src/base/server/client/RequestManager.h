#pragma once
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "server/client/Outcome.h"

namespace google::protobuf {
class Message;
}

/// The one HTTP client for the game's server. Whatever happens to a request, its outcome is returned as a
/// value: nothing is thrown, repeated or postponed. Any number of requests may run at once.
class RequestManager {
public:
    static RequestManager& Instance() { return Static<RequestManager>(); }

    // Each request uses the values at the time when it is built.
    std::string Host;      // "http://127.0.0.1:8080"
    std::string Token;     // the session's secret; empty before the sign-in
    std::string Version;   // the build's version code
    float DelayTime = -1;  // seconds of play by which good answers are delayed; for developers

    using Message = google::protobuf::Message;
    using Progress = Callback<void(float)>;  // 0 to 1, once a frame

    /// Posts a message to "/ROUTE/pb.NAME"; the route is "api" or "mvc". The error is "timeout" if no
    /// answer came, otherwise the server's code, such as "E1". An answer that is unreadable or
    /// incomplete is an error too.
    template <class T>
    Task<Outcome<T>> SendMessageErr(std::string_view route, const Message& request,
                                    bool (*isWhole)(const T&) = nullptr) const {
        return ReadMessage<T>(Post(AddressOf(route, request), request), isWhole);
    }
    /// For callers that don't need the reason: a failure is logged and returns an empty answer.
    template <class T>
    Task<T> SendMessage(std::string_view route, const Message& request) const {
        return AnswerOnly<T>(AddressOf(route, request), SendMessageErr<T>(route, request));
    }

    /// The path begins with "/". The error is the server's text, empty if no answer came.
    Task<Outcome<std::string>> SendHttpGetRequest(std::string path) const;
    /// Reads the answer's JSON; returns neither answer nor error if there is none.
    template <class T>
    Task<Outcome<T>> SendHttpGetRequest(std::string path) const {
        LogInfo("SendHttpGetRequest: " + path);
        return ReadJson<T>(SendHttpGetRequest(std::move(path)));
    }

    struct File {
        std::string bytes;
        std::optional<std::string> path;  // where the server keeps it
    };
    /// Returns the server's answer. Errors are like those of `SendHttpGetRequest`.
    Task<Outcome<File>> UploadBody(std::string file, const Message& description,
                                   Progress progress = {}) const;
    Task<Outcome<File>> DownloadFile(std::string_view id, std::string_view fileName,
                                     Progress progress = {}) const;

    /// Returns the session's token, which the caller has to store in `Token`.
    Task<Outcome<std::string>> PlatformLogin(std::string_view platform, std::string_view credentials) const;
    /// Whether a text can be a token, as something other than the server might have answered.
    static bool IsToken(std::string_view text);

    /// Escapes a value for a query. Servers expect names and paths as they are, so only characters that would
    /// end the value are escaped.
    static std::string QueryValue(std::string_view value);

    /// Delays a good answer if developers want that. Requests sent by this class do so by themselves.
    static Task<> HoldBack();

    /// Reports a failure that the caller doesn't ask about. `api` is the address or the kind of the request.
    static void Notice(std::string api, std::string error);

    static constexpr const char* k_unreadable = "unreadable answer";

private:
    std::string AddressOf(std::string_view route, const Message& request) const;
    static Task<Outcome<std::string>> Post(std::string url, const Message& request);

    template <class T>
    static Task<Outcome<T>> ReadMessage(Task<Outcome<std::string>> sent, bool (*isWhole)(const T&)) {
        auto [bytes, error] = co_await sent;
        if (error) co_return {.error = error};
        T answer;
        if (!answer.ParseFromString(*bytes) || (isWhole && !isWhole(answer)))
            co_return {.error = k_unreadable};
        co_return {.answer = std::move(answer)};
    }
    template <class T>
    static Task<T> AnswerOnly(std::string api, Task<Outcome<T>> sent) {
        auto [answer, error] = co_await sent;
        if (error) Notice(api, *error);
        co_return answer.value_or(T());
    }
    template <class T>
    static Task<Outcome<T>> ReadJson(Task<Outcome<std::string>> sent) {
        auto [text, error] = co_await sent;
        if (error || text->empty()) co_return {.error = error};
        auto answer = FromJsonText<T>(*text, true);
        if (!answer) co_return {.error = k_unreadable};
        co_return {.answer = std::move(answer)};
    }
};
