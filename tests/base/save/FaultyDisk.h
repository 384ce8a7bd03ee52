#pragma once
#include <sqlite3.h>

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>

/// Simulates disk problems of a test's choice, below SQLite, as long as it exists.
class FaultyDisk {
public:
    enum Trouble { None, Full, ReadOnly, Hanging };

    explicit FaultyDisk(Trouble trouble) { s_trouble = trouble; }
    ~FaultyDisk() { s_trouble = None; }
    /// Returns once a write hangs.
    static void AwaitHanging() {
        while (!s_isHanging) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    /// Returns all bytes that SQLite has written, to databases and journals.
    static int64_t Written() { return s_written; }
    /// Call it once, before the first database is opened: only files opened later can have problems.
    static bool Install() {
        s_real = sqlite3_vfs_find(nullptr);
        static sqlite3_vfs vfs = *s_real;
        vfs.zName = "faulty";
        vfs.xOpen = Open;
        return sqlite3_vfs_register(&vfs, true) == SQLITE_OK;
    }

private:
    static int Open(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* outFlags) {
        // A folder that is read-only can't have a journal.
        if (s_trouble == ReadOnly && flags & SQLITE_OPEN_MAIN_JOURNAL) return SQLITE_CANTOPEN;
        int code = s_real->xOpen(s_real, name, file, flags, outFlags);
        if (!file->pMethods) return code;
        std::lock_guard lock(s_lock);
        sqlite3_io_methods& methods = s_methods.try_emplace(file->pMethods, *file->pMethods).first->second;
        if (methods.xWrite != Write) s_write = std::exchange(methods.xWrite, Write);
        file->pMethods = &methods;
        return code;
    }
    static int Write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 offset) {
        while ((s_isHanging = s_trouble == Hanging))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (s_trouble == Full) return SQLITE_FULL;
        s_written += count;
        return s_write(file, bytes, count, offset);
    }

    static inline std::atomic<Trouble> s_trouble = None;
    static inline std::atomic<bool> s_isHanging = false;
    static inline std::atomic<int64_t> s_written = 0;
    static inline sqlite3_vfs* s_real = nullptr;
    static inline int (*s_write)(sqlite3_file*, const void*, int, sqlite3_int64) = nullptr;
    static inline std::map<const sqlite3_io_methods*, sqlite3_io_methods> s_methods;
    static inline std::mutex s_lock;
};
