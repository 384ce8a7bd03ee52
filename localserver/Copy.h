#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "localserver/Database.h"

namespace localserver {

/// Keeps "FILE.ok" equal to a database, which it replaces when that one is damaged (`Repair`). It is made
/// whole at each start; then it gets what has changed, as players' saves are too large to be copied each
/// time.
class Copy {
public:
    /// The lock guards the database.
    Copy(Database& database, std::mutex& lock, const std::string& file);
    /// Returns once all that was changed before is in the copy, or is left to another thread that is at it. A
    /// copy that can't be written is tried again with the next changes.
    void Follow();
    /// The same, but waits for the other thread.
    void CatchUp();

private:
    void WriteChanges();

    Database& m_database;
    std::mutex& m_lock;
    std::unique_ptr<Database> m_copy;  // none when there was no room for it
    std::mutex m_writing;
    std::vector<std::string> m_changes;
    std::atomic<int> m_asked = 0;
};

}  // namespace localserver
