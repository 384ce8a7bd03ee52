#include "save/store/SQLiteHelper.h"

#include <sqlite3.h>

#include "engine/files/Files.h"

namespace {
constexpr int k_busyMilliseconds = 1000;
}

bool DatabaseError::IsDiskFull() const {
    return (code & 0xff) == SQLITE_FULL;
}

class SQLiteHelper::Statement {
public:
    Statement(SQLiteHelper& helper, const std::string& sql) : m_helper(helper) {
        Check(sqlite3_prepare_v2(helper.Open(), sql.c_str(), -1, &m_statement, nullptr));
    }
    ~Statement() { sqlite3_finalize(m_statement); }
    Statement(const Statement&) = delete;

    void Bind(int index, const std::string& text) {
        Check(sqlite3_bind_text64(m_statement, index, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    bool Next() {
        int code = sqlite3_step(m_statement);
        if (code != SQLITE_ROW && code != SQLITE_DONE) m_helper.Fail(code);
        return code == SQLITE_ROW;
    }
    void Run() {
        Next();
        sqlite3_reset(m_statement);
    }
    std::string Text(int column) const {
        const void* bytes = sqlite3_column_blob(m_statement, column);
        return bytes ? std::string(static_cast<const char*>(bytes),
                                   size_t(sqlite3_column_bytes(m_statement, column)))
                     : std::string();
    }

private:
    void Check(int code) {
        if (code != SQLITE_OK) m_helper.Fail(code);
    }
    SQLiteHelper& m_helper;
    sqlite3_stmt* m_statement = nullptr;
};

SQLiteHelper::SQLiteHelper(std::string path, bool create, std::string table)
    : m_path(std::move(path)), m_table(std::move(table)) {
    try {
        Connect(create);
    } catch (const Error& error) {
        m_status = SQLiteDBStatus::Invalid;
        m_invalidMessage = error.what();
    }
}

void SQLiteHelper::Connect(bool create) {
    if (!create && !Files::Exists(m_path)) {
        m_status = SQLiteDBStatus::NoExists;
        return;
    }
    int code =
        sqlite3_open_v2(m_path.c_str(), &m_database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    if (code != SQLITE_OK) Fail(code);
    sqlite3_extended_result_codes(m_database, 1);
    sqlite3_busy_timeout(m_database, k_busyMilliseconds);
    Execute("PRAGMA synchronous=FULL");
    Statement check(*this, "PRAGMA integrity_check(1)");
    std::string answer = check.Next() ? check.Text(0) : "";
    if (answer == "ok" && create)
        Execute(("CREATE TABLE IF NOT EXISTS " + m_table + " (file TEXT PRIMARY KEY NOT NULL, data TEXT)")
                    .c_str());
    bool hasTable = false;
    if (answer == "ok")
        for (const std::string& name : TableNames()) hasTable |= name == m_table;
    m_status = hasTable ? SQLiteDBStatus::Opened : SQLiteDBStatus::Invalid;
    m_invalidMessage = hasTable ? "" : answer;
}

sqlite3* SQLiteHelper::Open() const {
    if (!m_database) throw DatabaseError(SQLITE_MISUSE, m_path + " is not open");
    return m_database;
}

void SQLiteHelper::Fail(int code) const {
    throw DatabaseError(code,
                        m_path + ": " + (m_database ? sqlite3_errmsg(m_database) : sqlite3_errstr(code)));
}

void SQLiteHelper::Execute(const char* sql) {
    if (int code = sqlite3_exec(Open(), sql, nullptr, nullptr, nullptr); code != SQLITE_OK) Fail(code);
}

SQLiteHelper::Rows SQLiteHelper::Query() {
    std::lock_guard lock(m_lock);
    Statement select(*this, "SELECT file, data FROM " + m_table);
    Rows rows;
    while (select.Next()) rows.emplace_back(select.Text(0), select.Text(1));
    return rows;
}

void SQLiteHelper::Write(const Changes& changes, const std::atomic<bool>* isDropped) {
    std::lock_guard lock(m_lock);
    Execute("BEGIN IMMEDIATE");
    try {
        // Asked here, where no later writer can come between the answer and the end.
        if (isDropped && *isDropped) {
            Execute("ROLLBACK");
            return;
        }
        Statement replace(*this, "INSERT OR REPLACE INTO " + m_table + " VALUES (?, ?)");
        Statement remove(*this, "DELETE FROM " + m_table + " WHERE file = ?");
        for (const auto& [file, data] : changes) {
            Statement& statement = data ? replace : remove;
            statement.Bind(1, file);
            if (data) statement.Bind(2, *data);
            statement.Run();
        }
        Execute("COMMIT");
    } catch (const DatabaseError&) {
        // Some failures have rolled back already.
        if (!sqlite3_get_autocommit(m_database))
            sqlite3_exec(m_database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

std::vector<std::string> SQLiteHelper::TableNames() {
    std::lock_guard lock(m_lock);
    Statement select(*this, "SELECT name FROM sqlite_master WHERE type = 'table'");
    std::vector<std::string> names;
    while (select.Next()) names.push_back(select.Text(0));
    return names;
}

void SQLiteHelper::CopyTo(const std::string& path) {
    std::lock_guard lock(m_lock);
    DeleteFile(path);
    sqlite3* copy = nullptr;
    int code = sqlite3_open(path.c_str(), &copy);
    if (code == SQLITE_OK) {
        sqlite3_backup* backup = sqlite3_backup_init(copy, "main", Open(), "main");
        code = backup ? sqlite3_backup_step(backup, -1) : sqlite3_errcode(copy);
        sqlite3_backup_finish(backup);
    }
    sqlite3_close(copy);
    if (code != SQLITE_DONE) throw DatabaseError(code, path + ": " + sqlite3_errstr(code));
}

void SQLiteHelper::Close() {
    std::lock_guard lock(m_lock);
    sqlite3_close(m_database);
    m_database = nullptr;
    m_status = SQLiteDBStatus::Closed;
}

void SQLiteHelper::DeleteFile(const std::string& path) {
    // The journal first: it would be played into whatever file comes next.
    for (const char* ending : {"-journal", "-wal", "-shm", ""}) Files::Delete(path + ending);
}

void SQLiteHelper::Install(const std::string& from, const std::string& to) {
    for (const char* ending : {"-journal", "-wal", "-shm"}) Files::Delete(to + ending);
    Files::Replace(to, Files::Read(from));
    DeleteFile(from);
}
