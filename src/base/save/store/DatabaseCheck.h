#pragma once
#include <memory>

#include "engine/core/Enum.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "save/store/SQLiteHelper.h"

ENUM(SQLiteCheckResult, Normal, Invalid_ButFix, Invalid_CantFix, Invalid_NoSync)

/// Keeps the save database sound. Next to "DB" are "DB.ok", its newest copy that passed every check;
/// sometimes "DB.sync", a copy left by others; and "DB.damaged", which a repair has replaced.
struct DatabaseCheck {
    /// The preference with the name of a copy left by an interrupted write; it may still be needed.
    static constexpr const char* TMP_SQLITE_PATH = "SQLITE_V2_TMP";
    struct Statics {
        bool watchDogStarted = false;
        bool isWatching = false;
        std::shared_ptr<SQLiteHelper> written;               // since the last copy
        void (*OnBackedUp)() = nullptr;                      // called when there is a new ".ok"
        void (*OnTrack)(const std::string& text) = nullptr;  // reports what the watchdog does, for developers
    };
    static Statics& S() { return Static<Statics>(); }

    /// Whether a row in the save table can be what its key says: a tree, bytes, or one of the store's own.
    static bool Check(const std::string& file, const std::string& data);
    static bool IsReserved(const std::string& file) { return file == "_userID" || file.starts_with("__"); }
    /// Whether there are only the store's own rows. Such a database was just begun, and counts as none.
    static bool HasNoRecords(const SQLiteHelper::Rows& rows);
    /// Whether the database is missing or has no records. Throws `DatabaseLocked`.
    static bool IsEmpty(const std::string& path);
    /// Returns what is wrong with a database file; empty if it is sound. Throws `DatabaseLocked`.
    static std::string CheckDB(const std::string& path);
    /// When a database was last saved, in Unix seconds; 0 if it doesn't say.
    static int64_t TimeOf(const std::string& path);

    struct Outcome {
        SQLiteCheckResult result = SQLiteCheckResult::Normal;
        std::string message;
    };
    /// Replaces a damaged or missing database with the first sound copy. Nobody may use it meanwhile.
    static Task<Outcome> TryCheckAndFixDB(std::string path);
    /// The same on the calling thread.
    static Outcome CheckAndFix(const std::string& path, const std::string& temporaryCopy = "");

    /// From now on every written batch is followed by a checked copy. Later calls do nothing.
    static void StartCheckDBWatchDog();
    /// Call this when the database has changes that its copy lacks.
    static void OnWritten(std::shared_ptr<SQLiteHelper> database);
    static void DeleteBackUpFile(const std::string& path);

private:
    static Task<> CheckDBWatchDog();
};
