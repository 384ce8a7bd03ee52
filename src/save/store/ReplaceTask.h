#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "save/engine/ZoSyncObject.h"
#include "save/store/SQLiteHelper.h"

/// What becomes of a file: a new tree or bytes, or its end.
struct FileChange {
    enum Kind { Tree, Bytes, Text, Delete } kind = Delete;
    ZoSyncObject tree;
    std::string bytes;
    /// As the database keeps it; none for a deleted one.
    std::optional<std::string> ToText() const;
};
using FileChanges = std::map<std::string, FileChange>;

/// Writes changes in batches on a worker, each batch whole or not at all. What comes while one is being
/// written waits for the next, the newest of each file; what could not be written is kept under what comes
/// later and tried again.
class ReplaceTask : public Object {
public:
    explicit ReplaceTask(std::shared_ptr<SQLiteHelper> database) : m_database(std::move(database)) {}

    void Add(const FileChanges& changes);
    /// True once all that was added before this call is on disk; false when it could not be written now.
    Task<bool> WhenWritten();
    /// Writes all that waits inside the call.
    bool WriteNow();
    /// What is not known to be on disk, for another writer. This one writes none of it any more.
    FileChanges TakeOver();

    bool IsIdle() const { return !m_isRunning && m_waiting.empty(); }
    /// Seconds that the present batch has taken; 0 when there is none.
    double BusyFor() const;
    /// Developers let each batch take so long.
    void SetDelayMode(double seconds) { m_delay = seconds; }

    Event<> Written;            // a batch is on disk
    Event<std::string> Failed;  // why one isn't

private:
    struct Batch {
        FileChanges changes;
        std::atomic<bool> isDropped = false;  // someone else has what it holds, and may have written it
        TaskSource<bool> written;
    };
    Task<> Run();
    /// All that was added so far.
    FileChanges All() const;
    void Report(const DatabaseError& error);
    /// To all who wait for something added so far.
    void Answer(bool isWritten);
    static void Write(SQLiteHelper& database, const FileChanges& changes,
                      const std::atomic<bool>* isDropped = nullptr);

    std::shared_ptr<SQLiteHelper> m_database;
    FileChanges m_waiting;
    std::shared_ptr<Batch> m_batch;
    TaskSource<bool> m_next;  // for the batch that takes what waits now
    bool m_isRunning = false;
    double m_since = 0, m_delay = 0;
};
