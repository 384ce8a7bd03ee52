#include "text/LocalizeUpdater.h"

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/Localization.h"
#include "foundation/ByteReader.h"
#include "server/client/SimpleHttpRequestMgr.h"
#include "text/LanguageManager.h"

std::string LocalizeUpdater::I2FilePath(const std::string& gameVersion) {
    return Files::Join(Places::Data(), "i2_" + gameVersion + ".bin");
}

std::optional<LocalizeUpdater::Tables> LocalizeUpdater::ReadPayload(const std::string& payload) {
    try {
        Tables tables;
        for (ByteReader reader(payload); reader.Left() > 0;) {
            std::string category(reader.SevenBitText());
            tables.emplace_back(category, reader.Bytes(size_t(reader.Int32())));
        }
        return tables;
    } catch (const Error&) {
        return {};
    }
}

std::optional<LocalizeUpdater::Stored> LocalizeUpdater::LoadNativeI2File(const std::string& gameVersion) {
    std::optional<std::string> file = Files::TryRead(I2FilePath(gameVersion));
    if (!file) return {};
    try {
        ByteReader reader(*file);
        Stored stored{std::string(reader.SevenBitText()), {}};
        stored.payload = reader.Bytes(size_t(reader.Int32()));
        if (ReadPayload(stored.payload)) return stored;
    } catch (const Error&) {
    }
    LogWarning("the stored translations are damaged: " + I2FilePath(gameVersion));
    return {};
}

void LocalizeUpdater::SaveI2Byte(const std::string& gameVersion, const Stored& update) {
    ByteWriter bytes;
    bytes.SevenBitText(update.version);
    bytes.Value(int32_t(update.payload.size()));
    bytes.Raw(update.payload);
    Files::Replace(I2FilePath(gameVersion), bytes.Bytes());
}

Task<> LocalizeUpdater::Update(std::string version) {
    std::optional<Stored> stored = LoadNativeI2File(version);
    SimpleHttpRequestMgr::Translation update =
        co_await SimpleHttpRequestMgr::Instance().CheckI2Update(version, stored ? stored->version : "");
    std::optional<Tables> tables = update.data ? ReadPayload(*update.data) : std::nullopt;
    if (tables) {
        LogInfo("更新i2文件");
        RunOnWorker([=] { SaveI2Byte(version, {update.version, *update.data}); }).Forget();
    } else {
        if (update.data) LogWarning("the server's translations are damaged");
        if (!stored) co_return;
        tables = ReadPayload(stored->payload);
    }
    LogInfo("加载本地i2文件");
    for (const auto& [category, csv] : *tables) Localization::Import(category, csv);
    LanguageManager::RefreshTexts();
}
