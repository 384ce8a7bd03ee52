#pragma once
#include <cstdint>
#include <utility>

/// A piece of work handed over by another thread.
struct Work {
    virtual ~Work() = default;
    virtual void Run() = 0;
};
template <class F>
struct WorkOf final : Work {
    explicit WorkOf(F&& work) : work(std::move(work)) {}
    void Run() override { work(); }
    F work;
};

/// The way back to the main thread, which alone may touch nodes and the game's state.
namespace mainthread {
bool IsCurrent();
/// Makes the calling thread the main one; the engine does this at startup.
void Claim();
void PostWork(Work* work);
/// Queues a function for the next step "Dispatch", first in, first out across all threads. Work queued
/// during the step still runs in it; a failure is reported and the rest still runs.
template <class F>
void Post(F work) {
    PostWork(new WorkOf<F>(std::move(work)));
}
/// Runs at once on the main thread; from other threads, posts as above.
template <class F>
void RunOrPost(F work) {
    if (IsCurrent())
        work();
    else
        Post(std::move(work));
}
void RunPosted();
void DropPosted();
}  // namespace mainthread

/// Work under way on other threads whose results come back in step "Tasks". In headless runs a frame only
/// begins once all results are there, and they are delivered in the order in which the work was started, so
/// that every run is the same.
namespace background {
using Ticket = uint64_t;
/// Called on the main thread when the work starts; its result must be posted, also after a failure.
Ticket Begin();
void PostResultWork(Ticket ticket, Work* result);
template <class F>
void PostResult(Ticket ticket, F result) {
    PostResultWork(ticket, new WorkOf<F>(std::move(result)));
}
/// Runs on the worker pool.
void RunOnPool(Work* work);
/// Whether frames wait for all results, and results are delivered in order; headless runs do this.
void SetInOrder(bool inOrder);
void WaitForResults();
void DeliverResults();
int UnderWay();
}  // namespace background
