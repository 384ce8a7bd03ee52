#include "localserver/Database.h"

#define SQLITE_ENABLE_SESSION
#define SQLITE_ENABLE_PREUPDATE_HOOK
#include <sqlite3.h>
#include <sys/stat.h>

namespace localserver {
namespace {
void Check(int result, sqlite3* database) {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
    std::string text = database ? sqlite3_errmsg(database) : sqlite3_errstr(result);
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR)
        throw DamagedDatabase(text);
    throw std::runtime_error(text);
}
}  // namespace

Rows::Rows(sqlite3* database, const char* sql) {
    Check(sqlite3_prepare_v2(database, sql, -1, &m_statement, nullptr), database);
}

Rows::~Rows() {
    sqlite3_finalize(m_statement);
}

bool Rows::Next() {
    int result = sqlite3_step(m_statement);
    Check(result, sqlite3_db_handle(m_statement));
    return result == SQLITE_ROW;
}

int64_t Rows::Int(int column) const {
    return sqlite3_column_int64(m_statement, column);
}

std::string Rows::Text(int column) const {
    const void* bytes = sqlite3_column_blob(m_statement, column);
    return bytes ? std::string(static_cast<const char*>(bytes),
                               size_t(sqlite3_column_bytes(m_statement, column)))
                 : std::string();
}

void Rows::Bind(int64_t value) {
    Check(sqlite3_bind_int64(m_statement, ++m_bound, value), sqlite3_db_handle(m_statement));
}

void Rows::Bind(const std::string& value) {
    Check(sqlite3_bind_text64(m_statement, ++m_bound, value.data(), value.size(), SQLITE_TRANSIENT,
                              SQLITE_UTF8),
          sqlite3_db_handle(m_statement));
}

void Rows::Bind(Blob value) {
    Check(sqlite3_bind_blob64(m_statement, ++m_bound, value.bytes.data(), value.bytes.size(), SQLITE_STATIC),
          sqlite3_db_handle(m_statement));
}

Database::Database(const std::string& path) {
    int result = sqlite3_open(path.c_str(), &m_database);
    if (result != SQLITE_OK) {
        std::string text = path + ": " + sqlite3_errstr(result);
        sqlite3_close(m_database);
        throw std::runtime_error(text);
    }
    chmod(path.c_str(), 0600);  // it holds session tokens
    sqlite3_busy_timeout(m_database, 5000);
}

Database::~Database() {
    if (m_session) sqlite3session_delete(m_session);
    sqlite3_close(m_database);
}

void Database::Script(const char* sql) {
    Check(sqlite3_exec(m_database, sql, nullptr, nullptr, nullptr), m_database);
}

int64_t Database::LastId() const {
    return sqlite3_last_insert_rowid(m_database);
}

void Database::FollowChanges() {
    if (m_session) sqlite3session_delete(m_session);
    m_session = nullptr;
    Check(sqlite3session_create(m_database, "main", &m_session), m_database);
    Check(sqlite3session_attach(m_session, nullptr), m_database);
}

bool Database::HasChanges() const {
    return m_session && !sqlite3session_isempty(m_session);
}

std::string Database::TakeChanges() {
    if (!HasChanges()) return "";
    int size = 0;
    void* bytes = nullptr;
    Check(sqlite3session_changeset(m_session, &size, &bytes), m_database);
    std::string changes(static_cast<const char*>(bytes), size_t(size));
    sqlite3_free(bytes);
    FollowChanges();
    return changes;
}

void Database::Apply(std::string changes) {
    auto solve = [](void*, int conflict, sqlite3_changeset_iter*) {
        bool isOther = conflict == SQLITE_CHANGESET_DATA || conflict == SQLITE_CHANGESET_CONFLICT;
        return isOther ? SQLITE_CHANGESET_REPLACE : SQLITE_CHANGESET_OMIT;
    };
    Check(sqlite3changeset_apply(m_database, int(changes.size()), changes.data(), nullptr, solve, nullptr),
          m_database);
}

Transaction::~Transaction() {
    if (!m_open) return;
    try {
        m_database.Script("ROLLBACK");
    } catch (const std::exception&) {
        // SQLite has already rolled it back, for example if the disk is full.
    }
}

void Transaction::Commit() {
    m_database.Script("COMMIT");
    m_open = false;
}

}  // namespace localserver
