#pragma once
#include <cstdint>

/// What was damaged and has been restored: the player is told once he is in the game. The time is that of the
/// copy, in Unix seconds; 0: there was none, and only what could still be read is there.
struct RestoreNotice {
    static void AddSave(int64_t time);
    static void AddServer(int64_t time);
};
