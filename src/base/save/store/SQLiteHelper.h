#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Errors.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

struct sqlite3;

/// An operation that SQLite could not do. The database is as it was before the call.
struct DatabaseError : Error {
    DatabaseError(int code, std::string text) : Error(std::move(text)), code(code) {}
    bool IsDiskFull() const;
    /// Another program has replaced, moved or deleted the file since it was opened, or it is damaged.
    bool IsFileLost() const;
    int code;
};
/// Another program is using the file, so nobody can tell now whether it is sound.
struct DatabaseLocked : DatabaseError {
    using DatabaseError::DatabaseError;
};

ENUM(SQLiteDBStatus, None, NoExists, Invalid, Opened, Closed)

/// Changes to rows, by key: a function that creates the new text on the writing thread, or
/// none to delete the row.
using RowChanges = std::map<std::string, std::function<std::string()>>;

/// An open database file with one table of texts by key. Calls are safe on any thread; each one locks the
/// connection until its end, and its changes are on disk when it returns.
class SQLiteHelper {
public:
    struct Table {
        const char* name;
        const char* dataType;
        bool hasSums = false;  // checksums of its rows: see `RowSums`
    };
    static constexpr Table k_storage{"storage", "TEXT", true};
    using Rows = std::vector<std::pair<std::string, std::string>>;

    /// How long opening a file waits for another program.
    struct Statics {
        std::atomic<int> patience = 5000;  // milliseconds
    };
    static Statics& S() { return Static<Statics>(); }

    /// Creates the file and the table only if told to. Throws only `DatabaseLocked`: see `Status`.
    SQLiteHelper(std::string path, bool create, Table table = k_storage);
    ~SQLiteHelper();
    SQLiteHelper(const SQLiteHelper&) = delete;
    SQLiteHelper& operator=(const SQLiteHelper&) = delete;

    SQLiteDBStatus Status() const { return m_status; }
    /// Why the file is Invalid; "ok" if only the table is missing.
    const std::string& InvalidMessage() const { return m_invalidMessage; }
    const std::string& DBPath() const { return m_path; }

    Rows Query();
    /// Returns the rows of any statement, each with the texts of its columns; the arguments replace its "?".
    std::vector<std::vector<std::string>> Query(const std::string& sql,
                                                const std::vector<std::string>& arguments = {});
    /// Writes all or nothing. Nothing, without a failure, if `isDropped` becomes true before the end.
    void Write(const RowChanges& changes, const std::atomic<bool>* isDropped = nullptr);
    bool HasTable(const std::string& name);
    /// Makes a complete copy, even during a write.
    void CopyTo(const std::string& path);
    /// Writes the file again if another program has taken it away and it isn't damaged. Returns false if a
    /// different save is there now, which may be newer: from another computer, or a backup that the player
    /// wants.
    bool PutBack();
    /// Keeps other threads from using or closing it.
    std::unique_lock<std::recursive_timed_mutex> Lock();
    /// Later calls fail until it is connected again. A running write finishes first.
    void Close();
    /// Does nothing unless it was closed. Throws only `DatabaseLocked`.
    void ReConnect();
    /// Looks again for a file that was missing. Throws only `DatabaseLocked`.
    void CheckExists();
    /// Whether there is a copy of the rows next to the file.
    bool HasSyncFile() const;
    /// Deletes every row and, on request, the copy next to the file. From then on the file is Invalid.
    void DropTable(bool deleteAll);

    // For developers.
    static std::string GetSqliteVersion();
    /// From now on passes the text of every statement to `action`, on its thread; none stops that.
    void Trace(void (*action)(std::string_view sql));
    /// Holds the connection for some seconds of game time: other threads wait, this one continues.
    static Task<> TestAsync(std::shared_ptr<SQLiteHelper> database, double seconds);

    /// Replaces a database file with a finished one. On request, the old one is kept as "PATH.damaged". There
    /// is a complete file at the path at any time. Nobody may have either open.
    static void Install(const std::string& from, const std::string& to, bool keepOld);
    /// Includes files that SQLite may have left next to it.
    static void DeleteFile(const std::string& path);

private:
    class Statement;
    void Start(bool create);
    void Connect(const std::string& path, bool create);
    bool FindTable(const std::string& name);
    /// Whether another program has copied a different save over the file, which SQLite doesn't notice.
    bool HasOtherSave();
    void Execute(const std::string& sql);
    sqlite3* Open() const;
    [[noreturn]] void Fail(int code) const;

    const std::string m_path;
    const Table m_table;
    std::atomic<SQLiteDBStatus> m_status = SQLiteDBStatus::None;
    std::string m_invalidMessage;
    sqlite3* m_database = nullptr;
    std::string m_time;  // when this connection last wrote a save; empty if it hasn't
    std::recursive_timed_mutex m_lock;
};
