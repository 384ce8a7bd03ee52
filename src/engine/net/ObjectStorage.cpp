#include "engine/net/ObjectStorage.h"

#include "engine/net/Http.h"
#include "engine/text/Codecs.h"

namespace {
Task<StorageAnswer> Ask(ObjectStorage storage, std::string bucket, std::string name,
                        std::optional<std::string> bytes) {
    HttpAnswer answer = co_await SendHttp({
        .url = storage.endpoint + "/storage/" + EscapeUrl(bucket) + "?name=" + EscapeUrl(name),
        .headers = {{"Authorization", "Bearer " + storage.token}, {"Key-Id", storage.keyId}},
        .timeout = 60,
        .body = std::move(bytes),
    });
    StorageAnswer result;
    if (!answer.error) {
        result.bytes = std::move(answer.body);
        co_return result;
    }
    result.problem = answer.status == 403   ? StorageProblem::BadKey
                     : answer.status == 404 ? StorageProblem::NoSuchObject
                                            : StorageProblem::Other;
    result.message = answer.body.empty() ? *answer.error : answer.body;
    co_return result;
}
}  // namespace

Task<StorageAnswer> ObjectStorage::Put(std::string bucket, std::string name, std::string bytes) const {
    return Ask(*this, std::move(bucket), std::move(name), std::move(bytes));
}
Task<StorageAnswer> ObjectStorage::Get(std::string bucket, std::string name) const {
    return Ask(*this, std::move(bucket), std::move(name), {});
}
