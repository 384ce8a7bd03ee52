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

/// The one HTTP client of the game's server. Whatever happens to a request, its outcome is a value: nothing
/// is thrown, repeated or put off. Any number may be under way at once.
class RequestManager {
public:
    static RequestManager& Instance() { return Static<RequestManager>(); }

    // Each request takes these as they are when it is built.
    std::string Host;      // "http://127.0.0.1:8080"
    std::string Token;     // the session's secret; empty before the sign-in
    std::string Version;   // the build's version code
    float DelayTime = -1;  // seconds of play by which good answers come late; for developers

    using Message = google::protobuf::Message;
    using Progress = Callback<void(float)>;  // 0 to 1, once a frame

    /// Posts a message to "/ROUTE/pb.NAME"; the route is "api" or "mvc". The error is "timeout" when no
    /// answer came, else what the server refused with, such as "E1". An answer that can't be read or isn't
    /// whole is an error too.
    template <class T>
    Task<Outcome<T>> SendMessageErr(std::string_view route, const Message& request,
                                    bool (*isWhole)(const T&) = nullptr) const {
        return ReadMessage<T>(Post(AddressOf(route, request), request), isWhole);
    }
    /// For those who don't ask why: a failure gives an empty answer, and is logged.
    template <class T>
    Task<T> SendMessage(std::string_view route, const Message& request) const {
        return AnswerOnly<T>(AddressOf(route, request), SendMessageErr<T>(route, request));
    }

    /// The path begins with "/". The error is what the server said: nothing, when no answer came.
    Task<Outcome<std::string>> SendHttpGetRequest(std::string path) const;
    /// Reads the answer's JSON; neither answer nor error when there is none.
    template <class T>
    Task<Outcome<T>> SendHttpGetRequest(std::string path) const {
        LogInfo("SendHttpGetRequest: " + path);
        return ReadJson<T>(SendHttpGetRequest(std::move(path)));
    }

    struct File {
        std::string bytes;
        std::optional<std::string> path;  // where the server keeps it
    };
    /// Answers what the server said. Errors are as those of `SendHttpGetRequest`.
    Task<Outcome<File>> UploadBody(std::string file, const Message& description,
                                   Progress progress = {}) const;
    Task<Outcome<File>> DownloadFile(std::string_view id, std::string_view fileName,
                                     Progress progress = {}) const;

    /// Gives the session's token, which is the caller's to put into `Token`.
    Task<Outcome<std::string>> PlatformLogin(std::string_view platform, std::string_view credentials) const;
    /// Whether a text can be a token: anything might answer in the server's place.
    static bool IsToken(std::string_view text);

    /// A value for a query. Servers know their names and paths as they are, so only what would end the value
    /// is escaped.
    static std::string QueryValue(std::string_view value);

    /// Tells of a failure whose caller doesn't ask for it. `api` is the address or the kind of the request.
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
