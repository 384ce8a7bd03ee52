#include <pthread.h>
#include <unistd.h>

#include <cerrno>
#include <tuple>

/// For builds with the thread sanitizer, which doesn't recognise the system's own function and would treat
/// everything that a std::timed_mutex guards as unguarded.
extern "C" int pthread_mutex_clocklock(pthread_mutex_t* mutex, clockid_t clock,
                                       const timespec* end) noexcept {
    constexpr int k_pause = 100;  // microseconds
    while (pthread_mutex_trylock(mutex) == EBUSY) {
        timespec now{};
        clock_gettime(clock, &now);
        if (std::tie(now.tv_sec, now.tv_nsec) >= std::tie(end->tv_sec, end->tv_nsec)) return ETIMEDOUT;
        usleep(k_pause);
    }
    return 0;
}
