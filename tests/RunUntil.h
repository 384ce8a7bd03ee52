#pragma once
#include <ctime>

#include "engine/core/Frame.h"
#include "engine/core/Task.h"

/// The seconds that this thread has computed, which take longer on a busy machine.
inline double Computed() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

/// Plays frames until a condition holds, and returns whether it does. It gives up after half a minute of
/// computing, as the threads that it waits for get as much of a busy machine.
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
