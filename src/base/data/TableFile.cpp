#include <fcntl.h>
#include <unistd.h>

#include "data/BinaryTable.h"
#include "data/FileUtils.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

namespace {
/// Returns up to that many bytes from a position in the file; none, logged, if it can't be opened.
std::optional<std::string> ReadAt(const std::string& path, size_t offset, size_t count,
                                  const char* operation) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) {
        LogError(std::string(operation) + " 文件不存在:" + path);
        return {};
    }
    int64_t size = Files::Size(path);
    count = size_t(std::clamp<int64_t>(size - int64_t(offset), 0, int64_t(count)));
    std::string bytes(count, '\0');
    ssize_t got = pread(file, bytes.data(), count, off_t(offset));
    close(file);
    bytes.resize(size_t(std::max<ssize_t>(got, 0)));
    return bytes;
}

std::string Locate(const std::string& name, const char* operation) {
    std::string path = FileUtils::Instance()->GetFilePath("lb/" + name + ".bytes");
    if (path.empty()) LogError(std::string(operation) + " 未找到文件路径:" + name);
    return path;
}
}  // namespace

std::optional<std::string> TableFile::LoadHead() {
    std::string path = Locate(m_name, "LoadHead");
    if (path.empty()) return {};
    auto start = ReadAt(path, 0, 5, "LoadHead");
    if (!start) return {};
    ByteReader bytes(*start);
    uint32_t length = bytes.CompactUInt();
    m_headSize = bytes.Position() + length;
    auto head = ReadAt(path, bytes.Position(), length, "LoadHead");
    if (head && head->size() < length)
        throw UnderflowError("the table " + m_name + " ends inside its header");
    return head;
}

std::optional<std::string> TableFile::LoadData(TableEntry entry) const {
    std::string path = Locate(m_name, "LoadData");
    if (path.empty()) return {};
    return ReadAt(path, m_headSize + entry.offset, entry.length, "LoadData");
}
