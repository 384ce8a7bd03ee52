#pragma once
#include <cstdint>
#include <utility>

/// A piece of work that another thread hands over.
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
/// Makes the calling thread the main one; the engine does so at start.
void Claim();
void PostWork(Work* work);
/// Queues a function for step "Dispatch" of the next frame, first in first out over all threads. What is
/// queued meanwhile runs in the same step; a failure is reported and the rest runs on.
template <class F>
void Post(F work) {
    PostWork(new WorkOf<F>(std::move(work)));
}
/// At once on the main thread, else as above.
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

/// Work under way on other threads whose results come back in step "Tasks". Headless, a frame begins only
/// when all results are there, and they are delivered in the order in which the work was started: the same
/// run each time.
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
/// Whether frames wait for results and results for their turn; a headless run does.
void SetInOrder(bool inOrder);
void WaitForResults();
void DeliverResults();
int UnderWay();
}  // namespace background
