#include "localserver/Spool.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>

namespace localserver {

Spool::~Spool() {
    if (m_file >= 0) close(m_file);
}

void Spool::Append(const char* bytes, size_t count) {
    for (; count > k_short; bytes += k_short, count -= k_short) Append(bytes, k_short);
    m_rest.append(bytes, count);
    if (m_rest.size() <= k_short || m_isDiskFull) return;
    if (m_file < 0) {
        std::string name = m_folder + "/spool-XXXXXX";
        m_file = mkostemp(name.data(), O_CLOEXEC);
        if (m_file >= 0) unlink(name.c_str());
    }
    ssize_t written = pwrite(m_file, m_rest.data(), m_rest.size(), off_t(m_onDisk));
    m_isDiskFull = written != ssize_t(m_rest.size());
    if (m_isDiskFull) return;
    m_onDisk += m_rest.size();
    m_rest.clear();
}

std::string Spool::Read(size_t from, size_t count) const {
    std::string bytes(count, '\0');
    size_t read = 0;
    while (read < count && from + read < m_onDisk) {
        ssize_t more =
            pread(m_file, &bytes[read], std::min(count - read, m_onDisk - from - read), off_t(from + read));
        if (more <= 0) break;
        read += size_t(more);
    }
    if (from + read >= m_onDisk) read += m_rest.copy(&bytes[read], count - read, from + read - m_onDisk);
    bytes.resize(read);
    return bytes;
}

}  // namespace localserver
