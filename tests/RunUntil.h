#pragma once
#include <ctime>

#include "engine/core/Frame.h"
#include "engine/core/Task.h"

/// Seconds for which this thread has computed. A busy machine takes longer for them.
inline double Computed() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

/// Plays frames until something is so, and answers whether it is. It gives up after half a minute of
/// computing: those that it waits for get as much of a busy machine.
template <class F>
bool RunUntil(F isSo) {
    for (double end = Computed() + 30; !isSo() && Computed() < end;) RunFrame();
    return isSo();
}

/// Plays frames until the task ends.
template <class T>
T Await(Task<T> task) {
    RunUntil([&] { return task.IsDone(); });
    return task.Result();
}
