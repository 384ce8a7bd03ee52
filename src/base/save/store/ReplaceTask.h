#pragma once
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "save/store/SQLiteHelper.h"

/// Writes rows in batches on a worker, each batch whole or not at all. What comes while one is being written
/// waits for the next, the newest of each row. What could not be written stays under what comes later, and is
/// tried again with it. Belongs to the main thread.
class ReplaceTask : public Object {
public:
    /// Begins with rows that another writer has left; they are written with the first that are handed over.
    explicit ReplaceTask(std::shared_ptr<SQLiteHelper> database, RowChanges rest = {})
        : m_database(std::move(database)), m_waiting(std::move(rest)) {}

    /// Ends when these rows, and all from before, are on disk. Fails with a `DatabaseError` when they are
    /// not.
    Task<> Replace(const RowChanges& changes);
    /// The same inside the call.
    void ReplaceSync(const RowChanges& changes);
    bool HasUnwritten() const { return m_batch || !m_waiting.empty(); }

    /// Writes no more; answers all that is not on disk. Whoever waits for it hears of a failure.
    RowChanges SetInvalidAndGetData();

    /// Whether the present batch has taken more than 300 seconds.
    bool ExecutingTooLong() const;
    /// A pause after each batch, for developers.
    void SetDelayMode(double seconds) { m_delayTime = seconds; }
    /// From now on the writer hangs, as if it had done so for 240 seconds.
    void Debug_SetExecuting();
    /// What it is doing, for reports.
    std::string ToString() const;

    Event<> Written;  // a batch is on disk

private:
    struct Batch {
        RowChanges changes;
        std::vector<TaskSource<>> ends;
        std::atomic<bool> isDropped = false;  // somebody else writes these rows, or nobody
        std::exception_ptr failure;           // of that one
    };
    Task<> Run();
    std::shared_ptr<Batch> TakeBatch();
    void Keep(const RowChanges& older);

    std::shared_ptr<SQLiteHelper> m_database;
    RowChanges m_waiting;
    std::vector<TaskSource<>> m_ends;  // of those who wait for the next batch
    std::shared_ptr<Batch> m_batch;    // being written
    double m_sTime = 0;                // when that began
    double m_delayTime = 0;
    double m_execTotalTime = 0;  // of all runs that have ended
    int m_execCount = 0;         // of these
    bool m_isRunning = false;
    bool m_taskInvalid = false;
};
