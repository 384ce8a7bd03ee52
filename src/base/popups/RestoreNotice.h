#pragma once
#include <cstdint>

/// Tells players what was damaged and has been restored, once they are in the game. The time is that of the
/// copy, in Unix seconds; 0 means that there was none, and only the readable parts were kept.
struct RestoreNotice {
    static void AddSave(int64_t time);
    static void AddServer(int64_t time);
};
