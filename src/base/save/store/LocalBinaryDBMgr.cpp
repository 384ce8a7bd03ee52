#include "save/store/LocalBinaryDBMgr.h"

#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/Device.h"
#include "engine/text/DateTime.h"

namespace {
/// A player's id comes from outside: it must name a folder in here, never lead out of it.
std::string FolderOf(const std::string& userID) {
    if (userID.empty()) throw InvalidOperation("the player of the backup is missing");
    std::string name;
    for (char sign : userID) {
        bool isFirst = name.empty();
        name += sign == '/'              ? "%2F"
                : sign == '\\'           ? "%5C"
                : sign == '\0'           ? "%00"
                : sign == '.' && isFirst ? "%2E"
                                         : std::string(1, sign);
    }
    return Files::Join(Files::Join(Places::Data(), "BinarySaveData"), name);
}
/// Older versions sometimes left the file as ".bak" only.
std::optional<std::string> ReadOrBackup(const std::string& path) {
    std::optional<std::string> bytes = Files::TryRead(path);
    return bytes ? bytes : Files::TryRead(path + ".bak");
}
}  // namespace

bool LocalBinaryDBMgr::CanSave(const std::string& userID, const MetaInfoSaveData& meta) {
    if (userID != _crtUserID) {
        _crtUserID = userID;
        _currentMeta = ReadJsonFromBin(userID);
    }
    // If the clock was set back, backups must not stop for long.
    int64_t wait = nextSaveTime - DateTime::UtcNow().ToUnixSeconds();
    return !_currentMeta || (meta.IsNotBehind(*_currentMeta) && (wait <= 0 || wait > AUTO_SAVE_BIN_COOLDOWN));
}

Task<bool> LocalBinaryDBMgr::WriteSaveData(std::string userID, MetaInfoSaveData meta, std::string saveData) {
    if (userID != GetInstance()._crtUserID) {
        LogError("当前用户和保存的用户信息不一致,等待下一次存储");
        co_return false;
    }
    try {
        meta.unityID = Device::Id();
        std::string json = ToJson(meta).Text();
        co_await RunOnWorker([folder = FolderOf(userID), saveData = std::move(saveData), json] {
            Files::MakeFolder(folder);
            Files::Replace(Files::Join(folder, "saveData.bin"), saveData);
            Files::Replace(Files::Join(folder, "meta.json"), json);
        });
        GetInstance().CurrentJsonMeta = json;
    } catch (const std::exception&) {
        LogError(CurrentErrorText());
        co_return false;
    }
    LocalBinaryDBMgr& backups = GetInstance();
    if (userID == backups._crtUserID) backups._currentMeta = meta;
    backups.nextSaveTime = DateTime::UtcNow().ToUnixSeconds() + AUTO_SAVE_BIN_COOLDOWN;
    co_return true;
}

std::optional<std::string> LocalBinaryDBMgr::ReadDataFromBin(const std::string& userID) {
    return ReadOrBackup(Files::Join(FolderOf(userID), "saveData.bin"));
}

std::optional<MetaInfoSaveData> LocalBinaryDBMgr::ReadJsonFromBin(const std::string& userID) {
    std::optional<std::string> text = ReadOrBackup(Files::Join(FolderOf(userID), "meta.json"));
    if (!text) return {};
    try {
        CurrentJsonMeta = *text;
        return FromJsonText<MetaInfoSaveData>(*text);
    } catch (const std::exception&) {
        LogError(CurrentErrorText());
        return {};
    }
}

int64_t LocalBinaryDBMgr::GetBinWriteTime(const std::string& userID) {
    std::string file = Files::Join(FolderOf(userID), "saveData.bin");
    if (!Files::Exists(file) && !Files::Exists(file + ".bak")) return 0;
    std::optional<MetaInfoSaveData> meta = ReadJsonFromBin(userID);
    return meta ? meta->UnixDate : 0;
}

void LocalBinaryDBMgr::HandOver(const std::string& fromID, const std::string& toID) {
    std::string from = FolderOf(fromID), to = FolderOf(toID);
    if (Files::Exists(from) && !Files::Exists(to)) Files::Move(from, to);
}
void LocalBinaryDBMgr::DeleteAllFile(const std::string& userID) {
    Files::Delete(FolderOf(userID));
    if (userID == _crtUserID) _currentMeta.reset();  // a new game starts with little
}
