#include "save/cloud/AliyunOOS.h"

#include "account/AuthMgr.h"
#include "core/app/Deployment.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/text/Hashes.h"
#include "engine/text/Localization.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"

namespace {
std::string Text(const char* name) {
    return Localization::Get(std::string("Cloud/") + name);
}

struct STSCredentials {
    std::string SecurityToken, AccessKeyId;
    static void Describe(Fields<STSCredentials>& fields) {
        fields.Add<&STSCredentials::SecurityToken>();
        fields.Add<&STSCredentials::AccessKeyId>();
    }
};

Task<HttpAnswer> AskForKey(const char* what, TextPairs form) {
    return SendHttp({
        .url = GameServer::AddressOf(Deployment::Get().cloudKeys) + what,
        .headers = {{"Authorization", "Bearer " + RequestManager::Instance().Token}},
        .timeout = 10,
        .form = std::move(form),
    });
}
}  // namespace

// ---- Keys ----

Task<std::optional<TextPairs>> AliyunOOS::GetPostData() {
    AuthMgr& accounts = AuthMgr::Instance();
    if (!accounts.IsLogin()) co_return {};
    TaskSource<std::string> asked;
    accounts.AsyncToken({this, [asked](std::string token) { asked.Set(std::move(token)); }});
    std::string token = co_await asked.GetTask();
    if (token == AuthMgr::k_noToken) co_return {};
    TextPairs form{{"ClientId", accounts.GetUserId()},
                   {"AuthType", accounts.AuthType()},
                   {"SecondType", accounts.SecondType()}};
    Json logged;
    for (const auto& [name, value] : form) logged.Set(name, value);
    LogInfo("postdata = " + logged.Text());
    form.insert(form.begin(), {"token", token});  // no log ever gets this
    co_return form;
}

Task<AliyunOOS::STSCredentialsReq> AliyunOOS::QuerySTSFromServer() {
    constexpr int k_noKeyYet = 402;
    std::optional<TextPairs> form = co_await GetPostData();
    if (!form) co_return {.msg = Localization::Get("Script/CloudSave_Label_UID_2_A")};
    HttpAnswer answer = co_await AskForKey("query", *form);
    if (answer.status == k_noKeyYet) co_return co_await RequestSTS(*form);
    if (answer.error) LogError("请求结果:" + std::to_string(answer.status));
    if (answer.status != 200) co_return {.msg = answer.error.value_or("")};
    co_return {.code = 0, .data = answer.body};
}

Task<AliyunOOS::STSCredentialsReq> AliyunOOS::RequestSTS(TextPairs form) {
    HttpAnswer answer = co_await AskForKey("request", std::move(form));
    if (answer.error) LogError("[AliYun]RequestSTS错误:" + *answer.error);
    if (answer.status != 200) co_return {.msg = answer.error.value_or("")};
    co_return {.code = 0, .data = answer.body};
}

Task<StorageAnswer> AliyunOOS::Ask(Request request, std::string whatFailed) {
    for (bool isFirst = true;; isFirst = false) {
        STSCredentialsReq found = co_await QuerySTSFromServer();
        auto key = found.code == 0 ? FromJsonText<STSCredentials>(found.data) : std::nullopt;
        if (!key) co_return {.problem = StorageProblem::Other, .message = whatFailed + found.msg};
        ObjectStorage storage{GameServer::AddressOf(Deployment::Get().cloudStorage), key->AccessKeyId,
                              key->SecurityToken};
        StorageAnswer answer = co_await request(storage);
        if (answer.problem != StorageProblem::BadKey || !isFirst) co_return answer;
        if (auto form = co_await GetPostData()) co_await RequestSTS(*form);
    }
}

// ---- Uploads ----

Task<StorageAnswer> AliyunOOS::Upload2Aliyun(std::string clientID, std::string binaryData, std::string note,
                                             std::string version) {
    LogInfo("上传存档信息");
    if (version.empty()) version = ObjectStorage::k_none;
    return Ask(
        [=](const ObjectStorage& storage) {
            return storage.Put(Deployment::Get().cloudBucket, clientID + "/" + objectName, binaryData, note,
                               version);
        },
        Text("UploadProblem"));
}

Task<bool> AliyunOOS::IsPoorer(SaveDataConvert::Blob blob, std::string clientID) {
    StorageAnswer present = co_await DownloadFromAliyun(clientID);
    if (present.problem == StorageProblem::NoSuchObject) co_return false;
    co_return present.problem != StorageProblem::None || blob.IsPoorerThan(present.bytes);
}

Task<CloudAnswer> AliyunOOS::SaveAll(std::string version) {
    Packed save = co_await PackPresentSave();
    if (!save.refusal.empty()) co_return {.message = save.refusal};
    SaveDataConvert::Blob& blob = save.blob;
    std::string userId = AuthMgr::Instance().GetUserId();
    if (!blob.IsWhole() && co_await IsPoorer(blob, userId)) co_return {.message = Text("NotWhole")};

    if (m_attempt.id.empty() || m_attempt.version != version) m_attempt = {NewGuid(), version};
    save.summary.attempt = m_attempt.id;
    std::string note = ToJson(save.summary).Text();
    StorageAnswer answer = co_await Upload2Aliyun(userId, blob.bytes, note, version);
    CloudAnswer result;
    if (answer.problem == StorageProblem::Changed) {
        StorageAnswer present = co_await DownloadFromAliyun(userId, true);
        if (present.problem == StorageProblem::None) {
            result.version = present.version;
            result.other = FromJsonText<ZoSaveMetaData>(present.note).value_or(ZoSaveMetaData());
        }
        // There is none when the version was another cloud's.
        bool isNone = present.problem == StorageProblem::NoSuchObject;
        if (isNone || (result.other && result.other->attempt == m_attempt.id)) {
            result.other.reset();
            answer = co_await Upload2Aliyun(userId, std::move(blob.bytes), note, present.version);
        }
    }
    if (answer.problem == StorageProblem::None) {
        LogInfo("上传成功");
        m_attempt = {};
        co_return {
            .isDone = true, .message = Localization::Get("Script/DBCSaveSucc"), .version = answer.version};
    }
    result.hasFailed = !result.other;
    result.message = "server_error:" + answer.message;
    co_return result;
}

// ---- Downloads ----

Task<StorageAnswer> AliyunOOS::DownloadFromAliyun(std::string clientID, bool onlyHead) {
    return Ask(
        [=](const ObjectStorage& storage) {
            std::string bucket = Deployment::Get().cloudBucket, name = clientID + "/" + objectName;
            return onlyHead ? storage.Head(bucket, name) : storage.Get(bucket, name);
        },
        Text("DownloadProblem"));
}

Task<CloudAnswer> AliyunOOS::ReadSaveFile() {
    StorageAnswer answer = co_await DownloadFromAliyun(AuthMgr::Instance().GetUserId());
    if (answer.problem != StorageProblem::None)
        co_return {
            .hasFailed = true,
            .message = "server error:" +
                       (answer.problem == StorageProblem::NoSuchObject ? Text("NoSave") : answer.message)};
    auto summary = FromJsonText<ZoSaveMetaData>(answer.note);
    if (summary && summary->IsFromNewerGame())
        co_return {.message = Localization::Get("Script/InvalidSaveDataFormat"),
                   .version = answer.version,
                   .other = summary};
    LogInfo("Get object succeeded");
    co_return Received(answer.bytes, answer.version);
}
