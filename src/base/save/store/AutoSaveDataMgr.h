#pragma once
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "server/client/Fen_Server.h"
#include "server/client/ServerSaves.h"

struct MetaInfoSaveData;

/// The copies of the player's save on the game's server, in slots. It decides how often it accepts one.
class AutoSaveDataMgr : public Object {
public:
    static constexpr int k_transferSlot = 6, k_newestSlot = 7;
    static AutoSaveDataMgr& Ins() { return Static<AutoSaveDataMgr>(); }

    /// Sends the current save, unless the server doesn't want one yet. Called after each flush, with what was
    /// saved; true once the server has it.
    Task<bool> Upload(MetaInfoSaveData meta);
    /// The slots in order; one with id 0 is empty.
    Task<Outcome<List<AutoSaveDataList_DTO>, ErrorMessage>> GetSaveDataDtos();
    Task<Outcome<SaveData_DTO>> GetSaveData(int slot, std::string path, Fen_Server::Progress progress = {});
    /// Deletes all of the player's saves on the server.
    Task<bool> DeleteUserSaveData();

    // These tell the server that a slot's save is now in use; no answer is needed.
    void SubmitDownload(int slot) { Fen_Server::GetInstance().SubmitDownload(slot).Forget(); }
    void SubmitDownloadTransform() { SubmitDownload(k_transferSlot); }
    void DownloadAutoSaveDataComplete() { SubmitDownload(k_newestSlot); }

private:
    Task<bool> Send(int64_t savedAt);

    // Unix seconds, by the server's clock.
    int64_t nextTime = 0;   // the earliest time for sending a save
    int64_t m_askedAt = 0;  // when the server said so
    bool uploading = false;
};
