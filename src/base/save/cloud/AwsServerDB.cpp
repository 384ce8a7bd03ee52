#include "save/cloud/AwsServerDB.h"

#include "engine/net/Http.h"
#include "engine/text/Hashes.h"
#include "engine/text/Localization.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "save/support/Logger.h"

namespace {
constexpr int k_noSave = 404;

/// What the save says about itself, without its date and the game that made it.
ZoSaveMetaData SummaryOf(const std::string& bytes) {
    ZoSaveMetaData summary;
    for (const ZoKeyValuePair& file :
         ZoSyncManager::DecodeBinary2SyncObjects(bytes).value_or(std::vector<ZoKeyValuePair>())) {
        auto tree =
            file.key == ZoSaveLoad::HOME_STATS ? ZoSyncObject::ReadFromJson(file.value) : std::nullopt;
        if (!tree) continue;
        SaveData_HomeStats camp;
        records::Import(camp, *tree);
        summary.stars = camp.m_starsEarned;
        summary.dragonPower = camp.m_dragonPower;
    }
    return summary;
}
}  // namespace

Task<CloudAnswer> AwsServerDB::SaveAll(std::string version) {
    Packed save = co_await PackPresentSave();
    if (!save.refusal.empty()) co_return {.message = save.refusal};
    HttpAnswer there = co_await Logger::FetchSaveDataBin(k_name);
    if (there.error && there.status != k_noSave)
        co_return {.hasFailed = true, .message = "server_error:" + *there.error};
    if (!there.error) {
        std::string present = Sha256Text(there.body);
        bool isOwn = present == version || (m_attempt.version == version && m_attempt.sent == present);
        if (!isOwn)
            co_return {.message = "server_error:", .version = present, .other = SummaryOf(there.body)};
        if (save.blob.IsPoorerThan(there.body)) co_return {.message = Localization::Get("Cloud/NotWhole")};
    }
    m_attempt = {Sha256Text(save.blob.bytes), version};
    std::string answer = co_await Logger::SendSaveDataBin(k_name, std::move(save.blob.bytes));
    if (!answer.starts_with("success")) co_return {.hasFailed = true, .message = "server_error:" + answer};
    co_return {.isDone = true,
               .message = Localization::Get("Script/DBCSaveSucc"),
               .version = std::exchange(m_attempt, {}).sent};
}

Task<CloudAnswer> AwsServerDB::ReadSaveFile() {
    HttpAnswer there = co_await Logger::FetchSaveDataBin(k_name);
    if (there.error)
        co_return {.hasFailed = true,
                   .message = "server error:" +
                              (there.status == k_noSave ? Localization::Get("Cloud/NoSave") : *there.error)};
    co_return Received(there.body, Sha256Text(there.body));
}
