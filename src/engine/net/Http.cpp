#include "engine/net/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/core/Event.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Text.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/Register.h"
#include "engine/net/Transfers.h"

namespace {
/// A request with a progress callback.
struct Watched {
    std::shared_ptr<Transfer> transfer;
    Callback<void(float)> onUpload, onDownload;

    // Catches what a callback throws, so that `ReportProgress` goes on to the next request and
    // `Deliver` still sets the answer.
    void Report(float upload, float download) const {
        try {
            onUpload(upload);
            onDownload(download);
        } catch (...) {
            ReportCaughtError("the progress of a request");
        }
    }
};
struct State {
    std::vector<Watched> watched;
    std::set<std::string> warnedOf;  // hosts
};
State& Get() {
    return Static<State>();
}

void ReportProgress() {
    std::vector<Watched> watched = Get().watched;  // a callback may send another request
    for (const Watched& each : watched) {
        float upload, download;
        // Relaxed order is enough: each number stands alone, and nothing else is read on the
        // strength of it.
        __atomic_load(&each.transfer->upload, &upload, __ATOMIC_RELAXED);
        __atomic_load(&each.transfer->download, &download, __ATOMIC_RELAXED);
        each.Report(upload, download);
    }
}

void Deliver(const std::shared_ptr<Transfer>& transfer) {
    auto& watched = Get().watched;
    auto found = std::ranges::find(watched, transfer, &Watched::transfer);
    if (found != watched.end()) {
        Watched last = std::move(*found);
        // Erased before the callbacks run, since one that sends a request adds to this list and
        // could invalidate `found`.
        watched.erase(found);
        // The frame may have missed the final numbers, so success reports 1 here. A status of 400
        // or more sets `error` and gets no such report.
        if (!transfer->answer.error) last.Report(1, 1);
    }
    transfer->source.Set(std::move(transfer->answer));
}

struct Address {
    std::string scheme, host;

    explicit Address(const std::string& url) {
        CURLU* parser = curl_url();
        if (curl_url_set(parser, CURLUPART_URL, url.c_str(), 0) == CURLUE_OK) {
            scheme = Part(parser, CURLUPART_SCHEME);
            host = Part(parser, CURLUPART_HOST);
        }
        curl_url_cleanup(parser);
    }
    bool IsThisMachine() const { return host == "localhost" || host == "[::1]" || host.starts_with("127."); }

private:
    static std::string Part(CURLU* parser, CURLUPart part) {
        char* text = nullptr;
        curl_url_get(parser, part, &text, 0);
        std::string copy = text ? text : "";
        curl_free(text);
        return copy;
    }
};

/// These could change or truncate the request.
bool HasControlCharacter(const HttpRequest& request) {
    // Unsigned, because as negative numbers the bytes of UTF-8 letters would count as below a
    // space.
    auto isControl = [](unsigned char c) { return c < ' ' || c == 0x7f; };
    return std::ranges::any_of(request.url, isControl) ||
           std::ranges::any_of(request.headers, [](const auto& header) {
               // The length is given because the literal contains a null, where it would otherwise
               // end.
               return (header.first + header.second).find_first_of(std::string_view("\r\n\0", 3)) !=
                      std::string::npos;
           });
}

/// Only the game's own files, as addresses may also come from servers.
HttpAnswer ReadFile(const std::string& path, const std::vector<std::string>& folders) {
    HttpAnswer answer;
    std::error_code problem;
    // Resolves links and `..`, and fails for a missing file, so the comparison sees where the path
    // really leads.
    std::string real = std::filesystem::canonical(path, problem);
    bool isOurs = !problem && std::ranges::any_of(folders, [&](const std::string& folder) {
        // The slash keeps a sibling out: `/a/data2/x` doesn't start with `/a/data/`.
        return real.starts_with(std::filesystem::weakly_canonical(folder).string() + "/");
    });
    auto bytes = isOurs ? Files::TryRead(real) : std::nullopt;
    if (bytes) {
        answer.status = 200;
        answer.body = std::move(*bytes);
    } else {
        answer.error = "the game has no file " + path;
    }
    return answer;
}

Task<HttpAnswer> Failed(std::string error) {
    HttpAnswer answer;
    answer.error = std::move(error);
    co_await NextFrame();
    co_return answer;
}
}  // namespace

std::optional<std::string> HttpAnswer::Header(std::string_view name) const {
    auto isSame = [&](const auto& header) { return LowerCase(header.first) == LowerCase(name); };
    auto found = std::ranges::find_if(headers, isSame);
    return found == headers.end() ? std::nullopt : std::optional(found->second);
}

Task<HttpAnswer> SendHttp(HttpRequest request) {
    constexpr std::string_view k_file = "file://";
    if (request.url.starts_with(k_file))
        return RunOnWorker(
            [path = request.url.substr(k_file.size()),
             folders = std::vector{Places::Package(), Places::Data()}] { return ReadFile(path, folders); });
    if (HasControlCharacter(request)) return Failed("the address or a header contains a control character");

    Address address(request.url);
    auto transfer = std::make_shared<Transfer>();
    transfer->isToThisMachine = address.IsThisMachine();
    if (address.scheme == "http" && !transfer->isToThisMachine && Get().warnedOf.insert(address.host).second)
        LogWarning("requests to " + address.host + " go unencrypted");
    // `exchange` leaves the request's own callbacks empty, so they don't travel to the network
    // thread with it.
    if (request.onUpload || request.onDownload)
        Get().watched.push_back(
            {transfer, std::exchange(request.onUpload, {}), std::exchange(request.onDownload, {})});
    transfer->request = std::move(request);
    transfer->ticket = background::Begin();
    transfer->finish = [](const std::shared_ptr<Transfer>& done) {
        background::PostResult(done->ticket, [done] { Deliver(done); });
    };
    // Taken first, because the next line gives the transfer away and its answer may come at once.
    Task<HttpAnswer> answer = transfer->source.GetTask();
    StartTransfer(std::move(transfer));
    return answer;
}

// With neither mark, `find_first_of` gives `npos` and the whole address stays; `a/b?c=1` becomes
// `a/b`.
std::string WithoutQuery(std::string_view url) {
    return std::string(url.substr(0, url.find_first_of("?#")));
}

void RegisterNet() {
    AddToFrame(FrameStep::Tasks, ReportProgress);
}
