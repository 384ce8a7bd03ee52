#include "save/store/DatabaseCheck.h"

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/text/Codecs.h"
#include "engine/text/SaveText.h"
#include "save/store/SQLiteHelper.h"

bool DatabaseCheck::IsRowSound(const std::string& file, const std::string& data) {
    if (file.empty() || data.empty()) return false;
    if (file.starts_with("__") || file == "_userID") return true;
    if (!data.starts_with('{') || !data.ends_with('}')) return false;
    try {
        return ParseSaveText(data).IsObject();
    } catch (const FormatError&) {
        return FromBase64(std::string_view(data).substr(1, data.size() - 2)).has_value();  // a file of bytes
    }
}

std::string DatabaseCheck::FindFault(const std::string& path) {
    SQLiteHelper database(path, false);
    if (database.Status() != SQLiteDBStatus::Opened)
        return "check:" +
               (database.InvalidMessage().empty() ? EnumText(database.Status()) : database.InvalidMessage());
    try {
        for (const auto& [file, data] : database.Query())
            if (!IsRowSound(file, data)) return "QC_Error:[" + file + "] " + data.substr(0, 100);
    } catch (const DatabaseError& error) {
        return error.what();
    }
    return {};
}

Task<SQLiteCheckResult> DatabaseCheck::TryCheckAndFixDB(std::string path) {
    return RunOnWorker([path] {
        std::string fault = FindFault(path);
        if (fault.empty()) {
            Files::Delete(path + ".sync");
            return SQLiteCheckResult::Normal;
        }
        bool hasSync = Files::Exists(path + ".sync");
        for (const std::string& copy : {path + ".sync", BackupOf(path)}) {
            if (!Files::Exists(copy) || !FindFault(copy).empty()) continue;
            // The damaged one stays beside, for whoever looks after it.
            if (Files::Exists(path)) Files::Replace(path + ".damaged", Files::Read(path));
            std::string fresh = path + ".new";
            Files::Copy(copy, fresh);
            SQLiteHelper::Install(fresh, path);
            LogWarning(fault + ".FixBy:" + copy);
            return SQLiteCheckResult::Invalid_ButFix;
        }
        LogError("the save database can't be mended: " + fault);
        return hasSync ? SQLiteCheckResult::Invalid_CantFix : SQLiteCheckResult::Invalid_NoSync;
    });
}

Task<bool> DatabaseCheck::BackUp(std::shared_ptr<SQLiteHelper> database) {
    return RunOnWorker([database] {
        std::string copy = database->Path() + ".copy";
        try {
            database->CopyTo(copy);
        } catch (const DatabaseError& error) {
            LogWarning(std::string("no backup: ") + error.what());
            return false;
        }
        std::string fault = FindFault(copy);
        if (fault.empty())
            SQLiteHelper::Install(copy, BackupOf(database->Path()));
        else
            LogError("the save database fails its check: " + fault);
        SQLiteHelper::DeleteFile(copy);
        return fault.empty();
    });
}
