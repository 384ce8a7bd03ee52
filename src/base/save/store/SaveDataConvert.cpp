#include "save/store/SaveDataConvert.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Codecs.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/DatabaseCheck.h"

namespace {
/// Calls `take` with the id and the bytes of each file. Throws if the payload is damaged.
template <class F>
void ForEachFile(std::string_view payload, F take) {
    ByteReader reader(payload);
    while (reader.Left() > 0) {
        std::string name(reader.Bytes(uint32_t(reader.Int32())));
        take(name, reader.Bytes(uint32_t(reader.Int32())));
    }
}
}  // namespace

bool SaveDataConvert::Blob::IsPoorerThan(std::string_view other) const {
    std::optional<std::string> payload = leftOut.empty() ? std::nullopt : UnpackLz4(other);
    if (!payload) return false;
    bool isPoorer = false;
    try {
        ForEachFile(*payload, [&](const std::string& name, std::string_view) {
            isPoorer |= std::ranges::count(leftOut, name) > 0;
        });
    } catch (const UnderflowError&) {
        return false;  // nobody could read it
    }
    return isPoorer;
}

SaveDataConvert::Blob SaveDataConvert::ConvertZoSyncObject2Bytes(
    const Map<std::string, ZoSyncObject>& files, const Map<std::string, std::string>& binaryFiles,
    std::vector<std::string> unreadable) {
    Blob blob{.leftOut = std::move(unreadable)};
    ByteWriter payload;
    auto add = [&](std::string_view part) {
        payload.Value(int32_t(part.size()));
        payload.Raw(part);
    };
    for (const auto& file : files) {
        if (file.value.IsEmpty()) continue;  // deleted; writing a record would bring it back
        try {
            std::string bytes = SaveFileKind::Of(file.key).toBytes(file.value);
            add(file.key);
            add(bytes);
        } catch (const std::exception& error) {
            blob.leftOut.push_back(file.key);
            LogError("存档[" + file.key + "]转换2进制错误:Type=" + SaveFileKind::NameOf(file.key) +
                     " , data=" + file.value.WriteToJson() + " " + error.what());
        }
    }
    for (const auto& file : binaryFiles) {
        add(file.key);
        add(file.value);
    }
    blob.bytes = PackLz4(payload.Bytes());
    return blob;
}

SaveDataConvert::Blob SaveDataConvert::ConvertZoKeyValuePairs2Bytes(const std::vector<ZoKeyValuePair>& rows) {
    Map<std::string, ZoSyncObject> files;
    Map<std::string, std::string> binaryFiles;
    std::vector<std::string> damaged;
    for (const ZoKeyValuePair& row : rows) {
        if (DatabaseCheck::IsReserved(row.key)) continue;
        std::optional<SyncAction> file = ZoSaveLoad::ReadStoredFile(row);
        if (!file)
            damaged.push_back(row.key);
        else if (file->Bytes)
            binaryFiles.Set(row.key, *file->Bytes);
        else
            files.Set(row.key, file->Tree);
    }
    return ConvertZoSyncObject2Bytes(files, binaryFiles, std::move(damaged));
}

std::vector<ZoKeyValuePair> SaveDataConvert::Unpack(std::string_view data) {
    constexpr std::string_view base64Format = "ver:1:";
    if (IsDatabase(data)) throw FormatError("the save is a database file");
    std::optional<std::string> packed(data);
    if (data.starts_with(base64Format)) packed = FromBase64(data.substr(base64Format.size()));
    std::optional<std::string> payload = packed ? UnpackLz4(*packed) : std::nullopt;
    if (!payload) throw FormatError("the save can't be unpacked");
    std::vector<ZoKeyValuePair> files;
    ForEachFile(*payload, [&](const std::string& name, std::string_view bytes) {
        if (SaveFileKind::IsObsolete(name)) return;
        if (std::ranges::count(files, name, &ZoKeyValuePair::key)) return LogError("重复的存档ID：" + name);
        files.push_back({name, ZoSaveLoad::IsBinary(name)
                                   ? ZoSaveLoad::GetBase64FromBin(bytes)
                                   : SaveFileKind::Of(name).toTree(bytes).WriteToJson()});
    });
    return files;
}

std::optional<std::vector<ZoKeyValuePair>> SaveDataConvert::ConvertDBFromBytes(std::string_view data) {
    if (IsDatabase(data)) return {};
    try {
        return Unpack(data);
    } catch (const InvalidSaveDataFormat& error) {
        LoggerManager::Logger().Error(std::string("加载高版本存档错误:") + error.what(),
                                      LoggerManager::NetWorkEventID);
        ToastMgr::Toast(Localization::Get("Script/InvalidSaveDataFormat"));
    } catch (const std::exception&) {
        LogError(CurrentErrorText());
    }
    return {};
}
