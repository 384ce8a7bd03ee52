#pragma once
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "server/client/Fen_Server.h"
#include "server/client/ServerSaves.h"

struct MetaInfoSaveData;

/// The copies of the player's save on the game's server, in slots. The server says how often it takes one.
class AutoSaveDataMgr : public Object {
public:
    static constexpr int k_transferSlot = 6, k_newestSlot = 7;
    static AutoSaveDataMgr& Ins() { return Static<AutoSaveDataMgr>(); }

    /// Sends the save as it is now, unless the server doesn't want one yet. Called after each flush, with
    /// what was saved; true when the server has it.
    Task<bool> Upload(MetaInfoSaveData meta);
    /// The slots in their order; one with the id 0 is empty.
    Task<Outcome<List<AutoSaveDataList_DTO>, ErrorMessage>> GetSaveDataDtos();
    Task<Outcome<SaveData_DTO>> GetSaveData(int slot, std::string path, Fen_Server::Progress progress = {});
    /// Nothing of the player's saves stays on the server.
    Task<bool> DeleteUserSaveData();

    // Tell the server, which needn't answer, that the save of a slot is in use now.
    void SubmitDownload(int slot) { Fen_Server::GetInstance().SubmitDownload(slot).Forget(); }
    void SubmitDownloadTransform() { SubmitDownload(k_transferSlot); }
    void DownloadAutoSaveDataComplete() { SubmitDownload(k_newestSlot); }

private:
    Task<bool> Send(int64_t savedAt);

    // Unix seconds, by the server's clock.
    int64_t nextTime = 0;   // from which a save may be sent
    int64_t m_askedAt = 0;  // when the server said so
    bool uploading = false;
};
