#include "save/store/DatabaseCheck.h"

#include <algorithm>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/platform/App.h"
#include "engine/text/Codecs.h"
#include "engine/text/Numbers.h"
#include "engine/text/SaveText.h"
#include "save/store/RowSums.h"

namespace {
void Install(const std::string& copy, const std::string& path) {
    std::string fresh = path + ".new";
    SQLiteHelper(copy, false).CopyTo(fresh);
    SQLiteHelper old(path, false);
    // A file without the table marks a repair: it must not replace the file that the repair has set aside.
    bool isMark = old.Status() == SQLiteDBStatus::Invalid && old.InvalidMessage() == "ok";
    old.Close();
    SQLiteHelper::Install(fresh, path, !isMark && !DatabaseCheck::IsEmpty(path));
}

/// Whether two databases hold the same save: all of the store's own rows match, except for the times.
bool AreSameSave(const SQLiteHelper::Rows& one, const SQLiteHelper::Rows& other) {
    auto marksOf = [](const SQLiteHelper::Rows& rows) {
        std::map<std::string, std::string> marks;
        for (const auto& [file, data] : rows)
            if (DatabaseCheck::IsReserved(file) && !file.starts_with("__timeStamp")) marks[file] = data;
        return marks;
    };
    return marksOf(one) == marksOf(other);
}
int64_t Milliseconds(const SQLiteHelper::Rows& rows) {
    for (const auto& [file, data] : rows)
        if (file == "__timeStampLong") return TryParse<int64_t>(data).value_or(0);
    return 0;
}

/// Mends it from the newest copy, in which most texts are up to date.
bool Mend(SQLiteHelper& database) {
    SQLiteHelper copy(database.DBPath() + ".ok", false);
    return database.Status() == SQLiteDBStatus::Opened && copy.Status() == SQLiteDBStatus::Opened &&
           RowSums::Mend(database, copy);
}
/// Mends a database file as far as possible and returns what is still wrong with it.
std::string MendAndCheck(const std::string& path) {
    std::string fault = DatabaseCheck::CheckDB(path);
    try {
        if (SQLiteHelper database(path, false); !fault.empty() && Mend(database)) {
            database.Close();
            fault = DatabaseCheck::CheckDB(path);
        }
    } catch (const DatabaseLocked&) {
        throw;
    } catch (const DatabaseError& error) {
        LogError(error.what());
    }
    return fault;
}

/// The player may have gone on with the side copy of the save.
void TakeOverNewer(const std::string& sync, const std::string& path) {
    if (DatabaseCheck::IsEmpty(sync) || !DatabaseCheck::CheckDB(sync).empty()) return;
    SQLiteHelper database(path, false);
    SQLiteHelper::Rows rows = SQLiteHelper(sync, false).Query(), old = database.Query();
    if (!AreSameSave(rows, old) || Milliseconds(rows) <= Milliseconds(old)) return;
    RowChanges changes;
    for (const auto& [file, data] : rows) changes[file] = [&data = data] { return data; };
    database.Write(changes);
}

}  // namespace

DatabaseCheck::Outcome DatabaseCheck::CheckAndFix(const std::string& path, const std::string& temporaryCopy) {
    std::string sync = path + ".sync";
    bool hasMain = !IsEmpty(path), hasSync = !IsEmpty(sync);
    std::string mainError = hasMain ? MendAndCheck(path) : "";
    if (hasMain && mainError.empty()) {
        if (hasSync) TakeOverNewer(sync, path);
        Files::Delete(sync);
        return {};
    }
    std::string syncError = hasSync ? CheckDB(sync) : "";
    std::string status = "HasMain:" + ToText(hasMain) + " HasSync:" + ToText(hasSync) +
                         " MainError:" + mainError + " SyncError:" + syncError;
    if (hasSync && syncError.empty()) {
        Install(sync, path);
        Files::Delete(sync);
        return {SQLiteCheckResult::Invalid_ButFix, status};
    }
    for (const std::string& copy : {path + ".ok", temporaryCopy}) {
        if (IsEmpty(copy) || !CheckDB(copy).empty()) continue;
        Install(copy, path);
        return {SQLiteCheckResult::Invalid_ButFix, status + ".FixBy:" + copy};
    }
    return {hasSync ? SQLiteCheckResult::Invalid_CantFix : SQLiteCheckResult::Invalid_NoSync, status};
}

namespace {
std::string TextOf(const std::string& file, const std::string& data) {
    if (!file.empty() && !data.empty()) return "[" + file + "] " + data;
    LogError("Found empty data in database??");
    return file.empty() ? "noFileID" : file + ":noData";
}

/// Keeps a checked copy of the database as its ".ok".
void BackUp(SQLiteHelper& database, const std::string& copy) {
    try {
        database.CopyTo(copy);
        std::string fault = DatabaseCheck::CheckDB(copy);
        if (!fault.empty() && Mend(database)) {
            database.CopyTo(copy);
            fault = DatabaseCheck::CheckDB(copy);
        }
        if (!fault.empty()) throw FormatError(fault);
        // If the database is closed, the player's data is being replaced or deleted.
        std::string backup = database.DBPath() + ".ok";
        if (database.Status() == SQLiteDBStatus::Opened) {
            SQLiteHelper::Install(copy, backup, false);
            if (database.Status() != SQLiteDBStatus::Opened) Files::Delete(backup);
        }
    } catch (...) {
        SQLiteHelper::DeleteFile(copy);
        throw;
    }
    SQLiteHelper::DeleteFile(copy);
}

void Track(const std::string& text) {
    if (DatabaseCheck::S().OnTrack) DatabaseCheck::S().OnTrack(text);
}
}  // namespace

bool DatabaseCheck::Check(const std::string& file, const std::string& data) {
    if (file.empty() || data.empty()) return false;
    if (IsReserved(file)) return true;
    if (!data.starts_with('{') || !data.ends_with('}')) return false;
    try {
        return ParseSaveText(data).IsObject();
    } catch (const FormatError&) {
        return FromBase64(std::string_view(data).substr(1, data.size() - 2)).has_value();
    }
}

bool DatabaseCheck::HasNoRecords(const SQLiteHelper::Rows& rows) {
    return std::ranges::all_of(rows, &IsReserved, &SQLiteHelper::Rows::value_type::first);
}

bool DatabaseCheck::IsEmpty(const std::string& path) {
    if (Files::Size(path) <= 0) return true;
    try {
        SQLiteHelper database(path, false);
        return database.Status() == SQLiteDBStatus::Opened && HasNoRecords(database.Query());
    } catch (const DatabaseLocked&) {
        throw;
    } catch (const DatabaseError&) {
        return false;  // some rows may be unreadable
    }
}

std::string DatabaseCheck::CheckDB(const std::string& path) {
    try {
        SQLiteHelper database(path, false);
        if (database.Status() != SQLiteDBStatus::Opened)
            return "check:" + database.InvalidMessage() +
                   " tableStatus:" + (database.HasTable(SQLiteHelper::k_storage.name) ? "0" : "null");
        for (const auto& [file, data] : database.Query())
            if (!Check(file, data)) return "QC_Error:" + TextOf(file, data);
        std::string damaged = RowSums::FindDamaged(database);
        return damaged.empty() ? "" : "QC_Error:[" + damaged + "] has changed since it was written";
    } catch (const DatabaseLocked&) {
        throw;
    } catch (const DatabaseError& error) {
        return error.what();
    }
}

int64_t DatabaseCheck::TimeOf(const std::string& path) {
    try {
        for (const auto& [file, data] : SQLiteHelper(path, false).Query())
            if (file == "__timeStamp") return TryParse<int64_t>(data).value_or(0);
    } catch (const DatabaseError&) {
        // only parts of it can be read
    }
    return 0;
}

Task<DatabaseCheck::Outcome> DatabaseCheck::TryCheckAndFixDB(std::string path) {
    std::string temporaryCopy = Preferences::GetText(TMP_SQLITE_PATH);
    if (!path.starts_with(Files::FolderOf(temporaryCopy))) temporaryCopy.clear();
    Outcome outcome = co_await RunOnWorker([=] { return CheckAndFix(path, temporaryCopy); });
    if (!temporaryCopy.empty() && outcome.message.ends_with(".FixBy:" + temporaryCopy)) {
        Files::Delete(temporaryCopy);
        Preferences::Delete(TMP_SQLITE_PATH);
        Preferences::Save();
    }
    co_return outcome;
}

void DatabaseCheck::StartCheckDBWatchDog() {
    S().watchDogStarted = true;
    if (!S().isWatching) CheckDBWatchDog().Forget();
}

void DatabaseCheck::OnWritten(std::shared_ptr<SQLiteHelper> database) {
    S().written = std::move(database);
    if (S().watchDogStarted && !S().isWatching) CheckDBWatchDog().Forget();
}

Task<> DatabaseCheck::CheckDBWatchDog() {
    S().isWatching = true;
    while (S().written) {
        UnfinishedWork copying("the copy of the save");  // also for the last copy, as the game ends
        auto database = std::exchange(S().written, nullptr);
        std::string path = database->DBPath();
        std::string copy = path + "_" + std::to_string(Time::FrameNumber()) + ".tmp";
        Track("开始检查数据库" + copy);
        try {
            co_await RunOnWorker([=] {
                // Leftovers of an earlier run that was interrupted.
                for (const std::string& name : Files::List(Files::FolderOf(path)))
                    if (name.starts_with(Files::NameOf(path) + "_") && name.find(".tmp") != name.npos)
                        Files::Delete(Files::Join(Files::FolderOf(path), name));
                BackUp(*database, copy);
            });
            Track("数据库备份完成:" + Files::NameOf(copy) + "->ok");
            if (S().OnBackedUp) S().OnBackedUp();
        } catch (...) {
            LogError("the save database could not be backed up: " + CurrentErrorText());
        }
        co_await NextFrame();
    }
    S().isWatching = false;
}

void DatabaseCheck::DeleteBackUpFile(const std::string& path) {
    Files::Delete(path + ".ok");
}
