#pragma once
#include "server/client/DBObject.h"
#include "server/messages/savedata.pb.h"

/// The copies of the save that the server keeps. They travel as files, and their descriptions as JSON.
class CLSaveDataApi : public DBObject<pb::DBSaveData> {
public:
    /// Returns the Unix second from which the server accepts the next copy.
    auto SaveCheck(pb::SaveType type) const {
        return rq.SendHttpGetRequest<int64_t>("/obj/check?type=" + std::to_string(type));
    }
    auto SaveData(const pb::CLSaveData& description, std::string file,
                  RequestManager::Progress progress) const {
        return rq.UploadBody(std::move(file), description, std::move(progress));
    }
    auto LoadData(std::string_view id, std::string_view fileName, RequestManager::Progress progress) const {
        return rq.DownloadFile(id, fileName, std::move(progress));
    }
    auto Complete(int slot) const {
        return rq.SendHttpGetRequest("/obj/complete?type=" + std::to_string(slot));
    }
    auto RemoveData() const { return rq.SendHttpGetRequest("/mvc/remove"); }
    /// `T` has a field list for the answer's JSON.
    template <class T>
    auto FetchSaveData() const {
        return rq.SendHttpGetRequest<T>("/obj/fetch");
    }
};
