#include "engine/files/Files.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "engine/core/Time.h"
#include "engine/core/Waits.h"

namespace fs = std::filesystem;

namespace {
/// An open file that closes itself.
class Descriptor {
public:
    Descriptor(const std::string& path, int flags, int mode = 0666)
        : m_path(path), m_number(open(path.c_str(), flags | O_CLOEXEC, mode)) {
        if (m_number < 0) throw FileError("can't open", path, errno);
    }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    ~Descriptor() {
        if (m_number >= 0) close(m_number);
    }
    int Number() const { return m_number; }
    void WriteAll(std::string_view bytes) {
        while (!bytes.empty()) {
            ssize_t written = write(m_number, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) throw FileError("can't write", m_path, errno);
            bytes.remove_prefix(size_t(written));
        }
    }
    void Sync() {
        if (fsync(m_number) < 0) throw FileError("can't write", m_path, errno);
    }
    /// Some file systems only report the last write errors here.
    void Close() {
        if (close(std::exchange(m_number, -1)) < 0) throw FileError("can't write", m_path, errno);
    }

private:
    std::string m_path;
    int m_number;
};

std::string ReadAll(Descriptor& file, const std::string& path) {
    std::string bytes;
    struct stat info;
    if (fstat(file.Number(), &info) == 0 && S_ISREG(info.st_mode)) {
        if (info.st_size > Files::k_longest) throw FileError("can't read", path, EFBIG);
        bytes.reserve(size_t(info.st_size) + 1);
    }
    char buffer[65536];
    while (true) {
        ssize_t got = read(file.Number(), buffer, sizeof buffer);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) throw FileError("can't read", path, errno);
        if (got == 0) return bytes;
        bytes.append(buffer, size_t(got));
    }
}

void Check(const std::error_code& error, std::string_view what, const std::string& path) {
    if (error) throw FileError(what, path, error.value());
}
}  // namespace

FileError::FileError(std::string_view what, const std::string& path, int reason)
    : Error(std::string(what) + " " + path + ": " + std::strerror(reason)), reason(reason) {}

bool FileError::IsDiskFull() const {
    return reason == ENOSPC || reason == EDQUOT;
}

std::string Files::Read(const std::string& path) {
    Descriptor file(path, O_RDONLY);
    return ReadAll(file, path);
}

std::optional<std::string> Files::TryRead(const std::string& path) {
    try {
        return Read(path);
    } catch (const FileError&) {
        return {};
    }
}

void Files::Write(const std::string& path, std::string_view bytes) {
    Descriptor file(path, O_WRONLY | O_CREAT | O_TRUNC);
    file.WriteAll(bytes);
    file.Close();
}

void Files::Replace(const std::string& path, std::string_view bytes, int mode) {
    // Each writer uses its own name, as two may replace the same file at once.
    std::string temporary = path + "." + std::to_string(getpid()) + "-" + std::to_string(gettid()) + ".new";
    try {
        Descriptor file(temporary, O_WRONLY | O_CREAT | O_TRUNC, mode ? mode : 0666);
        file.WriteAll(bytes);
        file.Sync();
        file.Close();
        if (rename(temporary.c_str(), path.c_str()) < 0) throw FileError("can't replace", path, errno);
    } catch (...) {
        unlink(temporary.c_str());
        throw;
    }
    SyncFolder(FolderOf(path));
}

Task<std::string> Files::ReadAsync(std::string path) {
    return RunOnWorker([path] { return Read(path); });
}
Task<> Files::ReplaceAsync(std::string path, std::string bytes) {
    return RunOnWorker([path, bytes = std::move(bytes)] { Replace(path, bytes); });
}

bool Files::Exists(const std::string& path) {
    return access(path.c_str(), F_OK) == 0;
}
bool Files::HasRoom(const std::string& folder, uint64_t bytes) {
    std::error_code error;
    if (std::filesystem::space(folder, error).available <= bytes) return false;
    // Only writing shows whether the quota is used up, or the disk has room for another file.
    std::string path = Join(folder, "room-XXXXXX");
    const int file = mkstemp(path.data());
    const int problem = file < 0 ? errno : posix_fallocate(file, 0, off_t(bytes));
    if (file >= 0) {
        close(file);
        unlink(path.c_str());
    }
    return problem != EDQUOT && problem != ENOSPC;
}
bool Files::IsFolder(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}
int64_t Files::Size(const std::string& path) {
    struct stat info;
    return stat(path.c_str(), &info) == 0 ? info.st_size : -1;
}
int64_t Files::ChangeTicks(const std::string& path) {
    struct stat info;
    if (stat(path.c_str(), &info) != 0) return 0;
    return Time::k_unixEpochTicks + info.st_mtim.tv_sec * 10'000'000 + info.st_mtim.tv_nsec / 100;
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        names.push_back(entry->path().filename());
    std::sort(names.begin(), names.end());
    return names;
}

void Files::MakeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    Check(error, "can't make the folder", path);
}

void Files::Copy(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::copy_file(from, to, fs::copy_options::overwrite_existing, error);
    Check(error, "can't copy to", to);
}

void Files::Move(const std::string& from, const std::string& to) {
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return;
    // Many file systems, such as NFS, can't check the target.
    if (errno == EINVAL && !Exists(to) && rename(from.c_str(), to.c_str()) == 0) return;
    throw FileError("can't move " + from + " to", to, errno);
}

void Files::Delete(const std::string& path) {
    std::error_code error;
    do fs::remove_all(path, error);  // others may be moving or deleting files in it
    while (error == std::errc::no_such_file_or_directory);
    Check(error, "can't delete", path);
}

void Files::SyncFolder(const std::string& path) {
    Descriptor folder(path.empty() ? "." : path, O_RDONLY | O_DIRECTORY);
    folder.Sync();
}

std::string Files::Join(std::string_view folder, std::string_view name) {
    if (folder.empty()) return std::string(name);
    return std::string(folder) + (folder.ends_with('/') ? "" : "/") + std::string(name);
}
std::string Files::FolderOf(std::string_view path) {
    size_t slash = path.rfind('/');
    return slash == path.npos ? "" : std::string(path.substr(0, slash ? slash : 1));
}
std::string Files::NameOf(std::string_view path) {
    return std::string(path.substr(path.rfind('/') + 1));
}
