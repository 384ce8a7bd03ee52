#pragma once
#include <functional>

#include "engine/net/Http.h"
#include "engine/net/ObjectStorage.h"
#include "save/cloud/ICloudDB.h"
#include "save/store/SaveDataConvert.h"

/// Keeps each save as one object in a storage, "USER/data.bin". Each request needs a key, which the player
/// gets from the game's server with their session.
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
    /// None if the player's identity is unknown.
    Task<std::optional<TextPairs>> GetPostData();
    Task<STSCredentialsReq> QuerySTSFromServer();
    static Task<STSCredentialsReq> RequestSTS(TextPairs form);

    /// Makes a request to the storage with a key. An unknown key is replaced once.
    using Request = std::function<Task<StorageAnswer>(const ObjectStorage& storage)>;
    Task<StorageAnswer> Ask(Request request, std::string whatFailed);
    Task<StorageAnswer> Upload2Aliyun(std::string clientID, std::string binaryData, std::string note,
                                      std::string version);
    Task<StorageAnswer> DownloadFromAliyun(std::string clientID, bool onlyHead = false);
    /// Whether the save in the cloud contains files that couldn't be packed here.
    Task<bool> IsPoorer(SaveDataConvert::Blob blob, std::string clientID);

    // The last try to replace a version, until there is an answer: its save may already be there.
    struct Attempt {
        std::string id, version;
    } m_attempt;
};
