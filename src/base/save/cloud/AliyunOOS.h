#pragma once
#include <functional>

#include "engine/net/Http.h"
#include "engine/net/ObjectStorage.h"
#include "save/cloud/ICloudDB.h"
#include "save/store/SaveDataConvert.h"

/// Keeps each save as one object of a storage, "USER/data.bin". For each request the player asks for a key,
/// which he gets by his session at the game's server.
class AliyunOOS : public ICloudDB {
public:
    static constexpr const char* objectName = "data.bin";

    Task<CloudAnswer> SaveAll(std::string version) override;
    Task<CloudAnswer> ReadSaveFile() override;

private:
    struct STSCredentialsReq {
        int code = -1;  // 0: `data` is the key
        std::string msg, data;
    };
    /// None when the player can't say who he is.
    Task<std::optional<TextPairs>> GetPostData();
    Task<STSCredentialsReq> QuerySTSFromServer();
    static Task<STSCredentialsReq> RequestSTS(TextPairs form);

    /// Asks the storage with a key. One that it doesn't know is replaced, once.
    using Request = std::function<Task<StorageAnswer>(const ObjectStorage& storage)>;
    Task<StorageAnswer> Ask(Request request, std::string whatFailed);
    Task<StorageAnswer> Upload2Aliyun(std::string clientID, std::string binaryData, std::string note,
                                      std::string version);
    Task<StorageAnswer> DownloadFromAliyun(std::string clientID, bool onlyHead = false);
    /// Whether the save in the cloud has files that could not be packed here.
    Task<bool> IsPoorer(SaveDataConvert::Blob blob, std::string clientID);

    // To replace a version, as long as no answer came: the save may lie there already.
    struct Attempt {
        std::string id, version;
    } m_attempt;
};
