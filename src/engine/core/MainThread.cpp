#include "engine/core/MainThread.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <random>
#include <thread>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Lateness.h"
#include "engine/core/MathTypes.h"
#include "engine/core/WorkerPool.h"

namespace {
thread_local bool t_isMain = false;

struct Queue {
    std::mutex lock;
    std::deque<std::unique_ptr<Work>> work;
};
Queue& Posted() {
    static Queue* queue = new Queue;
    return *queue;
}

void RunGuarded(Work& work, const char* where) {
    try {
        work.Run();
    } catch (...) {
        ReportCaughtError(where);
    }
}
}  // namespace

bool mainthread::IsCurrent() {
    return t_isMain;
}
void mainthread::Claim() {
    t_isMain = true;
}

void mainthread::PostWork(Work* work) {
    std::lock_guard guard(Posted().lock);
    Posted().work.emplace_back(work);
}

void mainthread::RunPosted() {
    while (true) {
        std::unique_ptr<Work> next;
        {
            std::lock_guard guard(Posted().lock);
            if (Posted().work.empty()) return;
            next = std::move(Posted().work.front());
            Posted().work.pop_front();
        }
        RunGuarded(*next, "queued for the main thread");
    }
}

void mainthread::DropPosted() {
    std::deque<std::unique_ptr<Work>> dropped;  // freed after unlocking: its destructor may queue more
    std::lock_guard guard(Posted().lock);
    dropped.swap(Posted().work);
}

namespace background {
namespace {
constexpr int k_frameShift = 32;  // a ticket is the earliest frame for its result, and a number

struct Result {
    Ticket ticket;
    std::unique_ptr<Work> work;
};
/// The results of the job that this pool thread is running.
thread_local std::vector<Result>* t_results = nullptr;

struct State {
    std::mutex lock;
    std::condition_variable posted, waiting;
    std::map<Ticket, std::unique_ptr<Work>> results;  // in order of delivery; null while under way
    std::vector<std::unique_ptr<Work>> arrived;       // by arrival, when order doesn't matter
    Ticket frame = 0, last = 0;
    bool inOrder = false;
    std::optional<std::mt19937_64> lateness;

    std::deque<std::unique_ptr<Work>> jobs;
    std::vector<std::thread> threads;
    void Serve() {
        std::vector<Result> made;
        t_results = &made;
        std::unique_lock guard(lock);
        while (true) {
            waiting.wait(guard, [&] { return !jobs.empty(); });
            auto job = std::move(jobs.front());
            jobs.pop_front();
            guard.unlock();
            RunGuarded(*job, "a job on the worker pool");
            job.reset();
            guard.lock();
            // Only after the job is gone: what it made, such as a texture, must not end on this thread.
            for (Result& result : made) Take(std::move(result));
            made.clear();
        }
    }
    void Take(Result result) {
        if (inOrder)
            results[result.ticket] = std::move(result.work);
        else {
            results.erase(result.ticket);
            arrived.push_back(std::move(result.work));
        }
        posted.notify_all();
    }
};
// Its threads run until the process ends.
State& Get() {
    static State* state = new State;
    return *state;
}
}  // namespace

int PoolSize() {
    static const int size = Clamp(int(std::thread::hardware_concurrency()) - 1, 1, 5);
    return size;
}

void SetLate(uint64_t seed) {
    Get().lateness.emplace(seed);
}
bool IsLate() {
    return Get().lateness.has_value();
}
int DrawLateness() {
    constexpr int k_most = 40;
    return IsLate() ? int((*Get().lateness)() % (k_most + 1)) : 0;
}

Ticket Begin() {
    State& state = Get();
    std::lock_guard guard(state.lock);
    // Results in order never come in this frame, because whether a worker is that quick is chance.
    Ticket ticket = (state.frame + std::max(DrawLateness(), 1)) << k_frameShift | ++state.last;
    state.results[ticket];
    return ticket;
}

void PostResultWork(Ticket ticket, Work* work) {
    Result result{ticket, std::unique_ptr<Work>(work)};
    if (t_results) return t_results->push_back(std::move(result));
    State& state = Get();
    std::lock_guard guard(state.lock);
    state.Take(std::move(result));
}

void RunOnPool(Work* work) {
    State& state = Get();
    std::lock_guard guard(state.lock);
    state.jobs.emplace_back(work);
    if (int(state.threads.size()) < PoolSize())
        state.threads.emplace_back([&state] { state.Serve(); }).detach();
    state.waiting.notify_one();
}

void SetInOrder(bool inOrder) {
    State& state = Get();
    std::lock_guard guard(state.lock);
    state.inOrder = inOrder;
}

void WaitForResults() {
    State& state = Get();
    std::unique_lock guard(state.lock);
    ++state.frame;  // before any of its own work starts
    state.posted.wait(guard, [&] {
        return !state.inOrder || std::all_of(state.results.begin(), state.results.end(),
                                             [](auto& each) { return each.second != nullptr; });
    });
}

void DeliverResults() {
    State& state = Get();
    std::vector<std::unique_ptr<Work>> ready;
    {
        std::lock_guard guard(state.lock);
        ready.swap(state.arrived);
        while (!state.results.empty() && state.results.begin()->second &&
               state.results.begin()->first >> k_frameShift <= state.frame) {
            ready.push_back(std::move(state.results.begin()->second));
            state.results.erase(state.results.begin());
        }
    }
    for (auto& result : ready) RunGuarded(*result, "the result of a job");
}

int UnderWay() {
    State& state = Get();
    std::lock_guard guard(state.lock);
    return int(std::count_if(state.results.begin(), state.results.end(),
                             [](auto& each) { return !each.second || IsLate(); }));
}
}  // namespace background
