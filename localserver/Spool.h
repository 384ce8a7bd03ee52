#pragma once
#include <cstdint>
#include <string>

namespace localserver {

/// Bytes on their way in or out. As peers can be slow, and many at once would fill the memory, long data is
/// kept in an unnamed file if the disk has room.
class Spool {
public:
    static constexpr size_t k_short = 64 << 10;

    /// The file is created in that folder.
    explicit Spool(std::string folder) : m_folder(std::move(folder)) {}
    Spool(const Spool&) = delete;
    ~Spool();

    void Append(const char* bytes, size_t count);
    size_t Size() const { return m_onDisk + m_rest.size(); }
    /// Returns less if the disk fails.
    std::string Read(size_t from, size_t count) const;

private:
    const std::string m_folder;
    int m_file = -1;
    size_t m_onDisk = 0;
    bool m_isDiskFull = false;
    std::string m_rest;
};

}  // namespace localserver
