#pragma once
#include <cstdint>
#include <stdexcept>
#include <string>

struct sqlite3;
struct sqlite3_session;
struct sqlite3_stmt;

namespace localserver {

/// Bytes for a column that isn't text. As there may be many, a statement doesn't copy
/// them: they must outlive it.
struct Blob {
    const std::string& bytes;
};

/// The rows of a statement, one at a time.
class Rows {
public:
    Rows(sqlite3* database, const char* sql);
    Rows(Rows&& other) : m_statement(other.m_statement) { other.m_statement = nullptr; }
    ~Rows();
    bool Next();
    int64_t Int(int column) const;
    std::string Text(int column) const;  // or bytes

    void Bind(int64_t value);
    void Bind(const std::string& value);
    void Bind(Blob value);

private:
    sqlite3_stmt* m_statement = nullptr;
    int m_bound = 0;
};

/// The file isn't a database, its contents are inconsistent, or something that a statement names is missing.
struct DamagedDatabase : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// One SQLite file. Failures throw `std::runtime_error`. Used by one thread at a time.
class Database {
public:
    explicit Database(const std::string& path);
    Database(const Database&) = delete;
    ~Database();

    void Script(const char* sql);
    template <class... Values>
    Rows Query(const char* sql, const Values&... values) {
        Rows rows(m_database, sql);
        (rows.Bind(values), ...);
        return rows;
    }
    template <class... Values>
    void Run(const char* sql, const Values&... values) {
        Query(sql, values...).Next();
    }
    int64_t LastId() const;

    /// From now on `TakeChanges` returns everything that has changed since its last call, for `Apply` on a
    /// copy. Only tables with a primary key are included.
    void FollowChanges();
    bool HasChanges() const;
    std::string TakeChanges();
    void Apply(std::string changes);

private:
    sqlite3* m_database = nullptr;
    sqlite3_session* m_session = nullptr;
};

/// Rolled back at its end unless `Commit` was called.
class Transaction {
public:
    explicit Transaction(Database& database) : m_database(database) { database.Script("BEGIN IMMEDIATE"); }
    Transaction(const Transaction&) = delete;
    ~Transaction();
    void Commit();

private:
    Database& m_database;
    bool m_open = true;
};

}  // namespace localserver
