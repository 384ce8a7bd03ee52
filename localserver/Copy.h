#pragma once
#include "engine/net/Boost.h"

#include <atomic>
#include <boost/asio/thread_pool.hpp>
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
    /// Returns once all changes are in the copy.
    ~Copy();
    /// Writes the changes on another thread. If that fails, the next call tries again.
    void Follow(bool areLong);
    /// Whether it is still writing long changes.
    bool IsBehind() const { return m_isBehind; }

private:
    void CatchUp();
    void WriteChanges();

    Database& m_database;
    std::mutex& m_lock;
    std::unique_ptr<Database> m_copy;  // none if there was no room for it
    std::vector<std::string> m_changes;
    std::atomic<bool> m_isAsked = false, m_isBehind = false;
    boost::asio::thread_pool m_thread{1};
};

}  // namespace localserver
