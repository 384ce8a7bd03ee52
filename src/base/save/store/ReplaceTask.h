#pragma once
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "save/store/SQLiteHelper.h"

/// Writes rows in batches on a worker, each batch completely or not at all. Rows that arrive during a write
/// wait for the next batch, in their newest version. Rows that could not be written are tried again with the
/// next batch, unless there are newer ones. Belongs to the main thread.
class ReplaceTask : public Object {
public:
    /// Starts with rows left by another writer; they are written along with the first new ones.
    explicit ReplaceTask(std::shared_ptr<SQLiteHelper> database, RowChanges rest = {})
        : m_database(std::move(database)), m_waiting(std::move(rest)) {}

    /// Ends when these rows, and all earlier ones, are on disk. Fails with a `DatabaseError` if
    /// they can't be written.
    Task<> Replace(const RowChanges& changes);
    /// The same, but finished when the call returns.
    void ReplaceSync(const RowChanges& changes);
    bool HasUnwritten() const { return m_batch || !m_waiting.empty(); }

    /// Stops writing, and returns every row that is not on disk. Those who are waiting for it get a failure.
    RowChanges SetInvalidAndGetData();

    /// Whether the current batch has taken more than 300 seconds.
    bool ExecutingTooLong() const;
    /// A pause after each batch, for developers.
    void SetDelayMode(double seconds) { m_delayTime = seconds; }
    /// From now on the writer hangs, as if it had already done so for 240 seconds.
    void Debug_SetExecuting();
    /// Describes its current state, for reports.
    std::string ToString() const;

    Event<> Written;  // called when a batch is on disk

private:
    struct Batch {
        RowChanges changes;
        std::vector<TaskSource<>> ends;
        std::atomic<bool> isDropped = false;  // another writer takes these rows, or nobody
        std::exception_ptr failure;           // why this batch failed
    };
    Task<> Run();
    std::shared_ptr<Batch> TakeBatch();
    void Keep(const RowChanges& older);

    std::shared_ptr<SQLiteHelper> m_database;
    RowChanges m_waiting;
    std::vector<TaskSource<>> m_ends;  // for those who wait for the next batch
    std::shared_ptr<Batch> m_batch;    // the batch being written
    double m_sTime = 0;                // when that write began
    double m_delayTime = 0;
    double m_execTotalTime = 0;  // total time of all finished runs
    int m_execCount = 0;         // number of finished runs
    bool m_isRunning = false;
    bool m_taskInvalid = false;
};
