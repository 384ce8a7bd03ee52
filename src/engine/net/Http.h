#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Task.h"

using TextPairs = std::vector<std::pair<std::string, std::string>>;

/// One piece of a multipart form.
struct HttpPart {
    std::string field, fileName, type, bytes;
};

/// A request to send. Without any kind of body it is a GET, otherwise a POST. `file://`
/// reads the game's own files.
struct HttpRequest {
    std::string url;
    TextPairs headers;
    double timeout = 0;                          // seconds from the start to the last byte; 0 for no limit
    size_t largestAnswer = 64 << 20;             // bytes; a larger body fails
    std::optional<std::string> body;             // its content type must be among the headers, or it has none
    std::optional<TextPairs> form;               // sent URL-encoded
    std::vector<HttpPart> parts;                 // sent as a multipart form
    Callback<void(float)> onUpload, onDownload;  // once per frame, 0 to 1
};

struct HttpAnswer {
    int status = 0;  // 0 if there was no complete answer
    std::string body;
    TextPairs headers;
    std::optional<std::string> error;  // none for a status below 400
    int64_t uploaded = 0, uploadSize = 0;

    bool HasCome() const { return status != 0; }
    /// A header of the answer; its name ignores case.
    std::optional<std::string> Header(std::string_view name) const;
};

/// Sends a request. The task never fails: every outcome is an answer. Any number can run at once.
Task<HttpAnswer> SendHttp(HttpRequest request);

/// The address for logs: queries can contain secrets.
std::string WithoutQuery(std::string_view url);
