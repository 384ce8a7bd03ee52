/*
 * Stores and reads objects over HTTP. The public methods build on `RequestFor`, which adds the
 * address and the key, and pass the request to `Ask`, which sends it and turns the answer into a
 * `StorageAnswer`. `Ask` also takes an answer without an `ETag` for a failure, even if its status
 * was fine.
 */
#include "engine/net/ObjectStorage.h"

#include "engine/net/Http.h"
#include "engine/text/Codecs.h"

namespace {
HttpRequest RequestFor(const ObjectStorage& storage, const std::string& bucket, const std::string& name) {
    return {
        .url = storage.endpoint + EscapeUrl(bucket) + "?name=" + EscapeUrl(name),
        .headers = {{"Authorization", "Bearer " + storage.token}, {"Key-Id", storage.keyId}},
        .timeout = 60,
    };
}

// A request without a complete answer has status 0 and so becomes `Other`.
StorageProblem ProblemOf(int status) {
    switch (status) {
        case 403: return StorageProblem::BadKey;
        case 404: return StorageProblem::NoSuchObject;
        case 412: return StorageProblem::Changed;
        default: return StorageProblem::Other;
    }
}

Task<StorageAnswer> Ask(HttpRequest request) {
    HttpAnswer answer = co_await SendHttp(std::move(request));
    StorageAnswer result;
    if (answer.error) {
        result.problem = ProblemOf(answer.status);
        // The server's own explanation is preferred; without a body, the status line or the
        // network's error has to do.
        result.message = answer.body.empty() ? *answer.error : answer.body;
        co_return result;
    }
    result.bytes = std::move(answer.body);
    result.version = answer.Header("ETag").value_or("");
    result.note = answer.Header("Note").value_or("");
    if (result.version.empty()) {  // the answer isn't from the storage
        result.problem = StorageProblem::Other;
        result.message = "unreadable answer";
    }
    co_return result;
}
}  // namespace

Task<StorageAnswer> ObjectStorage::Put(std::string bucket, std::string name, std::string bytes,
                                       std::string note, std::optional<std::string> over) const {
    HttpRequest request = RequestFor(*this, bucket, name);
    // Setting the body makes this a POST, even when `bytes` is empty.
    request.body = std::move(bytes);
    if (!note.empty()) request.headers.emplace_back("Note", note);
    // If the object has another version, the server answers 412, which `ProblemOf` turns into
    // `Changed`.
    if (over) request.headers.emplace_back("If-Match", *over);
    return Ask(std::move(request));
}
Task<StorageAnswer> ObjectStorage::Get(std::string bucket, std::string name) const {
    return Ask(RequestFor(*this, bucket, name));
}
Task<StorageAnswer> ObjectStorage::Head(std::string bucket, std::string name) const {
    HttpRequest request = RequestFor(*this, bucket, name);
    request.url += "&head=1";
    return Ask(std::move(request));
}
