#pragma once

/// Has the address sanitizer search for leaks now, and ends the process when there are any; does nothing
/// without it. Called last: its own search comes while the graphics driver's threads end, and fails then.
#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>

#include <chrono>
#include <thread>

inline void SearchForLeaks() {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));  // our own threads have ended by then
    __lsan_do_leak_check();
}
#else
inline void SearchForLeaks() {}
#endif
