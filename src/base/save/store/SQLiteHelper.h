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

/// What SQLite could not do. The database is as it was before the call.
struct DatabaseError : Error {
    DatabaseError(int code, std::string text) : Error(std::move(text)), code(code) {}
    bool IsDiskFull() const;
    int code;
};
/// Another program has the file: nobody can say now whether it is sound.
struct DatabaseLocked : DatabaseError {
    using DatabaseError::DatabaseError;
};

ENUM(SQLiteDBStatus, None, NoExists, Invalid, Opened, Closed)

/// What becomes of rows, by key: a function that makes the new text on the thread that writes it, or none for
/// a row to delete.
using RowChanges = std::map<std::string, std::function<std::string()>>;

/// An open database file with one table of texts by key. Any thread may call; each call holds the
/// connection's lock to its end, and what it has written is on disk when it returns.
class SQLiteHelper {
public:
    struct Table {
        const char* name;
        const char* dataType;
        bool hasSums = false;  // of its rows: see `RowSums`
    };
    static constexpr Table k_storage{"storage", "TEXT", true};
    using Rows = std::vector<std::pair<std::string, std::string>>;

    /// How long an opening waits for another program.
    struct Statics {
        std::atomic<int> patience = 5000;  // milliseconds
    };
    static Statics& S() { return Static<Statics>(); }

    /// Makes a file, and the table, only when told to create. Throws only `DatabaseLocked`: see `Status`.
    SQLiteHelper(std::string path, bool create, Table table = k_storage);
    ~SQLiteHelper();
    SQLiteHelper(const SQLiteHelper&) = delete;
    SQLiteHelper& operator=(const SQLiteHelper&) = delete;

    SQLiteDBStatus Status() const { return m_status; }
    /// Why the file is Invalid; "ok" when only the table is missing.
    const std::string& InvalidMessage() const { return m_invalidMessage; }
    const std::string& DBPath() const { return m_path; }

    Rows Query();
    /// The rows of any statement, each with the texts of its columns; the arguments stand for its "?".
    std::vector<std::vector<std::string>> Query(const std::string& sql,
                                                const std::vector<std::string>& arguments = {});
    /// All or nothing. Nothing, without a failure, when `isDropped` turns true before the end.
    void Write(const RowChanges& changes, const std::atomic<bool>* isDropped = nullptr);
    bool HasTable(const std::string& name);
    /// A whole copy, whatever is being written.
    void CopyTo(const std::string& path);
    /// Later calls fail, until it is connected again. What is being written is written first.
    void Close();
    /// Does nothing unless it was closed. Throws only `DatabaseLocked`.
    void ReConnect();
    /// Looks again for a file that wasn't there. Throws only `DatabaseLocked`.
    void CheckExists();
    /// Whether a copy of the rows lies beside the file.
    bool HasSyncFile() const;
    /// Every row goes, and on request the copy of them beside the file. From then on the file is Invalid.
    void DropTable(bool deleteAll);

    // For developers.
    static std::string GetSqliteVersion();
    /// Hands on the text of every statement from now on, on the thread that runs it; with none, no more.
    void Trace(void (*action)(std::string_view sql));
    /// Holds the connection for some seconds of the game: other threads wait, this one goes on.
    static Task<> TestAsync(std::shared_ptr<SQLiteHelper> database, double seconds);

    /// Puts a finished database file in the place of another, which stays as "PATH.damaged" when it is to be
    /// kept. There is a whole file at the place at any time. Nobody may have either open.
    static void Install(const std::string& from, const std::string& to, bool keepOld);
    /// With what SQLite may have left beside it.
    static void DeleteFile(const std::string& path);

private:
    class Statement;
    void Start(bool create);
    void Connect(const std::string& path, bool create);
    std::unique_lock<std::recursive_timed_mutex> Lock();
    bool FindTable(const std::string& name);
    void Execute(const std::string& sql);
    sqlite3* Open() const;
    [[noreturn]] void Fail(int code) const;

    const std::string m_path;
    const Table m_table;
    std::atomic<SQLiteDBStatus> m_status = SQLiteDBStatus::None;
    std::string m_invalidMessage;
    sqlite3* m_database = nullptr;
    std::recursive_timed_mutex m_lock;
};
