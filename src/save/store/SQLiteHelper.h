#pragma once
#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Errors.h"

struct sqlite3;
struct sqlite3_stmt;

/// What SQLite could not do. The database is as it was before the failed call.
struct DatabaseError : Error {
    DatabaseError(int code, std::string text) : Error(std::move(text)), code(code) {}
    bool IsDiskFull() const;
    int code;
};

ENUM(SQLiteDBStatus, None, NoExists, Invalid, Opened, Closed)

/// One database file with one table of texts by name. Each call holds the connection's lock to its end, so
/// any thread may call. What a call has written is on disk when it returns.
class SQLiteHelper {
public:
    using Rows = std::vector<std::pair<std::string, std::string>>;
    /// The new texts by name; none deletes.
    using Changes = std::map<std::string, std::optional<std::string>>;

    /// Never makes a file unless asked to create the table.
    SQLiteHelper(std::string path, bool create, std::string table = "storage");
    ~SQLiteHelper() { Close(); }
    SQLiteHelper(const SQLiteHelper&) = delete;

    SQLiteDBStatus Status() const { return m_status; }
    const std::string& InvalidMessage() const { return m_invalidMessage; }
    const std::string& Path() const { return m_path; }

    Rows Query();
    /// All or nothing; nothing when, at its turn, it turns out to be dropped.
    void Write(const Changes& changes, const std::atomic<bool>* isDropped = nullptr);
    std::vector<std::string> TableNames();
    /// A whole copy of the file, made while others go on reading and writing.
    void CopyTo(const std::string& path);
    void Close();

    /// Puts a finished database file in the place of another. Nobody may have either open.
    static void Install(const std::string& from, const std::string& to);
    /// With what SQLite may have left beside it.
    static void DeleteFile(const std::string& path);

private:
    class Statement;
    void Connect(bool create);
    void Execute(const char* sql);
    [[noreturn]] void Fail(int code) const;
    sqlite3* Open() const;

    const std::string m_path, m_table;
    SQLiteDBStatus m_status = SQLiteDBStatus::None;
    std::string m_invalidMessage;
    sqlite3* m_database = nullptr;
    std::recursive_mutex m_lock;
};
