#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "localserver/Database.h"

namespace localserver {

/// Keeps "FILE.ok" equal to a database, so that `Repair` can replace the database with it. It is copied
/// completely at each start; then only changes are written, as players' saves are too large to copy each
/// time.
class Copy {
public:
    /// The lock guards the database.
    Copy(Database& database, std::mutex& lock, const std::string& file);
    /// Returns once all earlier changes are in the copy, or left to another thread that is writing. If the
    /// copy can't be written, the next changes try again.
    void Follow();
    /// The same, but waits for the other thread.
    void CatchUp();

private:
    void WriteChanges();

    Database& m_database;
    std::mutex& m_lock;
    std::unique_ptr<Database> m_copy;  // none if there was no room for it
    std::mutex m_writing;
    std::vector<std::string> m_changes;
    std::atomic<int> m_asked = 0;
};

}  // namespace localserver
