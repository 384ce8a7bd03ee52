#pragma once
#include <string>

/// The events that many parts of the game send.
struct ZoAnalyticsHelper {
    /// How far the start has come.
    static void SendLoadEvent(const std::string& type, int step);
    /// A save went wrong, or would have.
    static void SendSaveEvent(const std::string& type);
};
