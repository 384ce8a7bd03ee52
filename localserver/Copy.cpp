#include "localserver/Copy.h"

#include <boost/asio/post.hpp>
#include <cstdio>

#include "localserver/Repair.h"

namespace localserver {

Copy::Copy(Database& database, std::mutex& lock, const std::string& file)
    : m_database(database), m_lock(lock) {
    if (!CopyFile(file, CopyOf(file))) return;
    m_copy = std::make_unique<Database>(CopyOf(file));
    m_database.FollowChanges();
}

Copy::~Copy() {
    m_thread.join();
    CatchUp();
}

void Copy::Follow(bool areLong) {
    if (areLong) m_isBehind = true;
    if (m_isAsked.exchange(true)) return;
    boost::asio::post(m_thread, [this] {
        m_isAsked = false;
        const bool wasBehind = m_isBehind;
        CatchUp();
        if (wasBehind) m_isBehind = false;
    });
}

void Copy::CatchUp() {
    try {
        if (m_copy) WriteChanges();
    } catch (const std::exception& error) {
        fprintf(stderr, "local server, the copy of its database: %s\n", error.what());
    }
}

void Copy::WriteChanges() {
    {
        std::lock_guard lock(m_lock);
        m_changes.push_back(m_database.TakeChanges());
    }
    for (; !m_changes.empty(); m_changes.erase(m_changes.begin()))
        if (!m_changes.front().empty()) m_copy->Apply(m_changes.front());
}

}  // namespace localserver
