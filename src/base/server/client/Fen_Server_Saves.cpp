#include "core/services/ZoServices.h"
#include "server/client/ApiManager.h"
#include "server/client/CLSaveDataApi.h"
#include "server/client/Fen_Server.h"
#include "server/client/ServerSaves.h"

namespace {
constexpr int k_transferSlot = 6;

/// The server's description of a save, as JSON.
struct StoredSave {
    int id = 0;
    std::string path;
    int64_t u_time = 0;
    List<int64_t> game_data, game_data_cap;

    static void Describe(Fields<StoredSave>& fields) {
        fields.Add<&StoredSave::id>().Add<&StoredSave::path>().Add<&StoredSave::u_time>();
        fields.Add<&StoredSave::game_data>().Add<&StoredSave::game_data_cap>();
    }
};
struct StoredSaves {
    List<StoredSave> list;

    static void Describe(Fields<StoredSaves>& fields) { fields.Add<&StoredSaves::list>(); }
};

List<int> Narrowed(const List<int64_t>& numbers) {
    return List<int>({numbers.Items().begin(), numbers.Items().end()});
}

/// Returns the path under which the server keeps it.
Task<Outcome<std::string>> Upload(std::string save, pb::SaveType type, List<int64_t> gamedata,
                                  List<int64_t> gamedataCap, RequestManager::Progress progress) {
    pb::CLSaveData description;
    description.set_type(type);
    for (int64_t number : gamedata) description.add_game_data(number);
    for (int64_t number : gamedataCap) description.add_game_data_cap(number);
    auto [answer, error] =
        co_await ApiManager::GetApi<CLSaveDataApi>().SaveData(description, std::move(save), progress);
    if (error) co_return {.error = error};
    auto stored = FromJsonText<StoredSave>(answer->bytes, true);
    if (!stored) co_return {.error = RequestManager::k_unreadable};
    co_return {.answer = stored->path};
}
}  // namespace

Task<UploadCheckResult> Fen_Server::CheckAutoSave() {
    auto [next, error] = co_await ApiManager::GetApi<CLSaveDataApi>().SaveCheck(pb::AUTO_SAVE);
    int64_t time = next.value_or(0);  // without an answer, try the upload anyway
    co_return {.ok = time < ZoServices::Now(), .time = time};
}

Task<bool> Fen_Server::UploadSavedata(std::string save, List<int64_t> gamedata, List<int64_t> gamedataCap,
                                      int slot) {
    pb::SaveType type = slot == k_transferSlot ? pb::HAND_SAVE : pb::AUTO_SAVE;
    auto outcome = co_await Upload(std::move(save), type, gamedata, gamedataCap, {});
    co_return !outcome.error;
}

Task<Outcome<std::string>> Fen_Server::UploadSaveDataTransform(std::string save, List<int64_t> gamedata,
                                                               List<int64_t> gamedataCap, Progress progress) {
    return Upload(std::move(save), pb::HAND_SAVE, gamedata, gamedataCap, progress);
}

Task<Outcome<List<AutoSaveDataList_DTO>, ErrorMessage>> Fen_Server::FetchSavedata() {
    auto [saves, error] = co_await ApiManager::GetApi<CLSaveDataApi>().FetchSaveData<StoredSaves>();
    if (!saves) co_return {.error = ErrorMessage()};
    List<AutoSaveDataList_DTO> list;
    for (const StoredSave& save : saves->list)
        list.Add({.id = save.id,
                  .gamedata = Narrowed(save.game_data),
                  .gamedata_cap = Narrowed(save.game_data_cap),
                  .u_time = uint64_t(save.u_time)});
    co_return {.answer = list};
}

Task<Outcome<SaveData_DTO>> Fen_Server::DownloadSavedata(int slot, std::string path, Progress progress) {
    auto [file, error] =
        co_await ApiManager::GetApi<CLSaveDataApi>().LoadData(std::to_string(slot), path, progress);
    if (error) co_return {.error = error};
    co_return {.answer = SaveData_DTO{.data = std::move(file->bytes), .fullPath = file->path.value_or("")}};
}

Task<bool> Fen_Server::SubmitDownload(int slot) {
    auto outcome = co_await ApiManager::GetApi<CLSaveDataApi>().Complete(slot);
    co_return !outcome.error;
}

Task<bool> Fen_Server::DeleteServerSaveData() {
    auto outcome = co_await ApiManager::GetApi<CLSaveDataApi>().RemoveData();
    co_return !outcome.error;
}
