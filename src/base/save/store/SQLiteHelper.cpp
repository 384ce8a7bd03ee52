#include "save/store/SQLiteHelper.h"

#include <sqlite3.h>

#include <filesystem>
#include <optional>

#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "save/store/RowSums.h"

namespace {
constexpr int k_busyMilliseconds = 1000;
// A worker that hangs on a broken disk must not hang the game forever.
constexpr std::chrono::seconds k_longestWait{10};
// A journal belongs to the database next to it: SQLite would apply it to whatever file comes next.
constexpr const char* k_journals[] = {"-journal", "-wal", "-shm"};
constexpr const char* k_time = "__timeStampLong";  // the row that changes with every save

/// A damaged header may say that only newer versions can write to the file, so that every save would fail.
/// False if the file itself is read-only.
bool AllowWriting(sqlite3* database) {
    constexpr int k_version = 18;  // its place in the header
    sqlite3_file* file = nullptr;  // SQLite's own handle: opening another one would drop its locks
    sqlite3_file_control(database, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    return file && file->pMethods && file->pMethods->xWrite(file, "\1", 1, k_version) == SQLITE_OK;
}
}  // namespace

bool DatabaseError::IsDiskFull() const {
    return (code & 0xff) == SQLITE_FULL;
}

bool DatabaseError::IsFileLost() const {
    const int kind = code & 0xff;  // an emptied file has no table, which is just an "error"
    return code == SQLITE_READONLY_DBMOVED || code == SQLITE_IOERR_FSTAT ||  // emptied, then deleted
           kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB || kind == SQLITE_ERROR;
}

class SQLiteHelper::Statement {
public:
    Statement(SQLiteHelper& helper, const std::string& sql) : m_helper(helper) {
        Check(sqlite3_prepare_v2(helper.Open(), sql.c_str(), -1, &m_statement, nullptr));
    }
    ~Statement() { sqlite3_finalize(m_statement); }
    Statement(const Statement&) = delete;

    /// The text must stay alive until the statement has run.
    void Bind(int index, const std::string& text, bool isBinary = false) {
        Check(isBinary ? sqlite3_bind_blob64(m_statement, index, text.data(), text.size(), SQLITE_STATIC)
                       : sqlite3_bind_text64(m_statement, index, text.data(), text.size(), SQLITE_STATIC,
                                             SQLITE_UTF8));
    }
    void Bind(int index, std::string&& text) = delete;
    bool Next() {
        int code = sqlite3_step(m_statement);
        if (code != SQLITE_ROW && code != SQLITE_DONE) m_helper.Fail(code);
        return code == SQLITE_ROW;
    }
    void Run() {
        Next();
        sqlite3_reset(m_statement);
    }
    int ColumnCount() const { return sqlite3_column_count(m_statement); }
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

SQLiteHelper::SQLiteHelper(std::string path, bool create, Table table)
    : m_path(std::move(path)), m_table(table) {
    Start(create);
}

void SQLiteHelper::Start(bool create) {
    if (!create && !Files::Exists(m_path)) {
        m_status = SQLiteDBStatus::NoExists;
        return;
    }
    try {
        if (create && !Files::Exists(m_path)) {
            // A file without its table would look damaged if the game ended right now.
            std::string unfinished = m_path + ".first";
            DeleteFile(unfinished);
            Connect(unfinished, true);
            sqlite3_close(std::exchange(m_database, nullptr));
            Install(unfinished, m_path, false);
        }
        Connect(m_path, create);
        if (sqlite3_db_readonly(m_database, "main") == 1 && AllowWriting(m_database)) {
            sqlite3_close(std::exchange(m_database, nullptr));
            Connect(m_path, create);
        }
    } catch (const DatabaseLocked&) {
        sqlite3_close(std::exchange(m_database, nullptr));
        throw;
    } catch (const Error& error) {
        m_status = SQLiteDBStatus::Invalid;
        m_invalidMessage = error.what();
    }
}

SQLiteHelper::~SQLiteHelper() {
    sqlite3_close(m_database);
}

void SQLiteHelper::Connect(const std::string& path, bool create) {
    int flags = SQLITE_OPEN_READWRITE | (create ? SQLITE_OPEN_CREATE : 0);
    if (int code = sqlite3_open_v2(path.c_str(), &m_database, flags, nullptr); code != SQLITE_OK) Fail(code);
    sqlite3_extended_result_codes(m_database, 1);
    sqlite3_busy_timeout(m_database, S().patience);
    // EXTRA also makes the journal's removal durable: back after a power cut, it would undo the save.
    Execute("PRAGMA synchronous=EXTRA");
    std::string answer = Query("PRAGMA integrity_check").at(0).at(0);
    if (answer == "ok" && create)
        Execute(std::string("CREATE TABLE IF NOT EXISTS ") + m_table.name +
                " (file TEXT PRIMARY KEY NOT NULL, data " + m_table.dataType + ")");
    bool isSound = answer == "ok" && FindTable(m_table.name);
    // Throws if the name of a column is damaged, which the check above doesn't notice.
    if (isSound) Query(std::string("SELECT file, data FROM ") + m_table.name + " LIMIT 0");
    if (!isSound) m_invalidMessage = answer;
    m_status = isSound ? SQLiteDBStatus::Opened : SQLiteDBStatus::Invalid;
    sqlite3_busy_timeout(m_database, k_busyMilliseconds);  // a frame may have to wait for later calls
}

std::unique_lock<std::recursive_timed_mutex> SQLiteHelper::Lock() {
    std::unique_lock lock(m_lock, k_longestWait);
    if (!lock) throw DatabaseError(SQLITE_BUSY, m_path + " is locked by another thread");
    return lock;
}

sqlite3* SQLiteHelper::Open() const {
    if (!m_database) throw DatabaseError(SQLITE_MISUSE, m_path + " is not open");
    return m_database;
}

void SQLiteHelper::Fail(int code) const {
    std::string text = m_path + ": " + (m_database ? sqlite3_errmsg(m_database) : sqlite3_errstr(code));
    if (int kind = code & 0xff; kind == SQLITE_BUSY || kind == SQLITE_LOCKED)
        throw DatabaseLocked(code, text);
    throw DatabaseError(code, text);
}

void SQLiteHelper::Execute(const std::string& sql) {
    Statement(*this, sql).Run();
}

SQLiteHelper::Rows SQLiteHelper::Query() {
    auto lock = Lock();
    Statement select(*this, std::string("SELECT file, data FROM ") + m_table.name + " WHERE file <> ?");
    const std::string sums = RowSums::k_row;
    select.Bind(1, sums);
    Rows rows;
    while (select.Next()) rows.emplace_back(select.Text(0), select.Text(1));
    return rows;
}

std::vector<std::vector<std::string>> SQLiteHelper::Query(const std::string& sql,
                                                          const std::vector<std::string>& arguments) {
    auto lock = Lock();
    Statement statement(*this, sql);
    for (size_t i = 0; i < arguments.size(); ++i) statement.Bind(int(i) + 1, arguments[i]);
    std::vector<std::vector<std::string>> rows;
    while (statement.Next()) {
        auto& row = rows.emplace_back(size_t(statement.ColumnCount()));
        for (size_t i = 0; i < row.size(); ++i) row[i] = statement.Text(int(i));
    }
    return rows;
}

void SQLiteHelper::Write(const RowChanges& changes, const std::atomic<bool>* isDropped) {
    std::map<std::string, std::string> texts;
    for (const auto& [key, text] : changes)
        if (text) texts.emplace(key, text());  // before locking, as a large tree takes a while

    auto lock = Lock();
    Execute("BEGIN IMMEDIATE");
    try {
        if (HasOtherSave()) throw DatabaseError(SQLITE_READONLY_DBMOVED, m_path + " was overwritten");
        Statement replace(*this, std::string("INSERT OR REPLACE INTO ") + m_table.name + " VALUES (?, ?)");
        Statement remove(*this, std::string("DELETE FROM ") + m_table.name + " WHERE file = ?");
        const bool isBinary = m_table.dataType == std::string_view("BLOB");
        RowSums sums = m_table.hasSums ? RowSums::Of(*this) : RowSums();
        for (const auto& [key, text] : changes) {
            if (isDropped && *isDropped) break;
            Statement& statement = text ? replace : remove;
            statement.Bind(1, key);
            if (text) statement.Bind(2, texts[key], isBinary);
            statement.Run();
            text ? sums.Set(key, texts[key]) : sums.Remove(key);
        }
        if (std::string text = m_table.hasSums ? sums.ToText() : ""; !text.empty()) {
            const std::string row = RowSums::k_row;
            replace.Bind(1, row);
            replace.Bind(2, text);
            replace.Run();
        }
        if (isDropped && *isDropped) return Execute("ROLLBACK");
        std::string time = std::exchange(m_time, "");  // a commit that fails may still have written
        Execute("COMMIT");
        m_time = texts.contains(k_time) ? texts[k_time] : time;
    } catch (const DatabaseError&) {
        // Some failures have rolled back already.
        if (!sqlite3_get_autocommit(m_database))
            sqlite3_exec(m_database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

bool SQLiteHelper::HasOtherSave() {
    if (m_time.empty()) return false;
    const std::string select = std::string("SELECT data FROM ") + m_table.name + " WHERE file = ?";
    return Query(select, {k_time}) != std::vector<std::vector<std::string>>{{m_time}};
}

bool SQLiteHelper::HasTable(const std::string& name) {
    auto lock = Lock();
    return FindTable(name);
}

bool SQLiteHelper::FindTable(const std::string& name) {
    return !Query("SELECT name FROM sqlite_master WHERE type = 'table' AND name = ?", {name}).empty();
}

void SQLiteHelper::CopyTo(const std::string& path) {
    auto lock = Lock();
    sqlite3* original = Open();
    DeleteFile(path);
    sqlite3* copy = nullptr;
    int code = sqlite3_open(path.c_str(), &copy);
    if (code == SQLITE_OK) {
        sqlite3_backup* backup = sqlite3_backup_init(copy, "main", original, "main");
        code = backup ? sqlite3_backup_step(backup, -1) : sqlite3_errcode(copy);
        sqlite3_backup_finish(backup);
    }
    sqlite3_close(copy);
    if (code == SQLITE_DONE) return;
    DeleteFile(path);  // a part of it would only fill the disk
    throw DatabaseError(code, path + ": " + sqlite3_errstr(code));
}

bool SQLiteHelper::PutBack() {
    SQLiteHelper there(m_path, false);  // before locking, as it may have to wait for the other program
    auto lock = Lock();                 // until the end: if the file comes back, writing works again
    std::optional<Rows> rows;           // none if they are damaged
    try {
        rows = Query();
    } catch (const DatabaseError& error) {
        if (!error.IsFileLost()) throw;
    }
    if (there.Status() == SQLiteDBStatus::Opened) return there.Query() == rows && !HasOtherSave();
    if (!rows) return true;
    const std::string copy = m_path + ".new";
    CopyTo(copy);
    // What can't be read may be a save that is still being copied there.
    Install(copy, m_path, there.Status() == SQLiteDBStatus::Invalid);
    return true;
}

std::string SQLiteHelper::GetSqliteVersion() {
    return sqlite3_libversion();
}

void SQLiteHelper::Trace(void (*action)(std::string_view sql)) {
    auto lock = Lock();
    auto onStatement = [](unsigned, void* context, void* statement, void*) {
        const char* sql = sqlite3_sql(static_cast<sqlite3_stmt*>(statement));
        if (sql) reinterpret_cast<void (*)(std::string_view)>(context)(sql);
        return 0;
    };
    sqlite3_trace_v2(Open(), action ? SQLITE_TRACE_STMT : 0, onStatement, reinterpret_cast<void*>(action));
}

Task<> SQLiteHelper::TestAsync(std::shared_ptr<SQLiteHelper> database, double seconds) {
    auto lock = database->Lock();
    co_await Delay(seconds);
}

void SQLiteHelper::Close() {
    auto lock = Lock();
    sqlite3_close(m_database);
    m_database = nullptr;
    m_status = SQLiteDBStatus::Closed;
}

void SQLiteHelper::ReConnect() {
    auto lock = Lock();
    if (m_status == SQLiteDBStatus::Closed) Start(false);
}

void SQLiteHelper::CheckExists() {
    auto lock = Lock();
    if (m_status == SQLiteDBStatus::NoExists) Start(false);
}

bool SQLiteHelper::HasSyncFile() const {
    return Files::Exists(m_path + ".sync");
}

void SQLiteHelper::DropTable(bool deleteAll) {
    auto lock = Lock();
    Execute(std::string("DROP TABLE IF EXISTS ") + m_table.name);
    m_status = SQLiteDBStatus::Invalid;
    if (deleteAll) Files::Delete(m_path + ".sync");
}

void SQLiteHelper::DeleteFile(const std::string& path) {
    Files::Delete(path);
    for (const char* ending : k_journals) Files::Delete(path + ending);
}

void SQLiteHelper::Install(const std::string& from, const std::string& to, bool keepOld) {
    std::string old = to + ".damaged";
    keepOld = keepOld && Files::Exists(to);
    if (keepOld) {
        DeleteFile(old);
        std::error_code error;
        std::filesystem::create_hard_link(to, old,
                                          error);  // the file stays in place until the last moment
        if (error) Files::Copy(to, old);
    }
    for (const char* ending : k_journals) {
        if (!Files::Exists(to + ending)) continue;
        if (keepOld)
            Files::Move(to + ending, old + ending);
        else
            Files::Delete(to + ending);
    }
    std::error_code error;
    std::filesystem::rename(from, to, error);
    if (error) throw FileError("can't replace", to, error.value());
    Files::SyncFolder(Files::FolderOf(to));
}
