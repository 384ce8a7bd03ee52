#pragma once
#include <string>

#include "engine/core/Map.h"

namespace KAVO::Analytic {
/// Measures how long loading takes, in the log: a stopwatch for each name.
/// Given; nothing in the game uses it.
class LoadTimeWatch {
public:
    static LoadTimeWatch& Instance();
    /// One that was stopped goes on.
    void StartWatch(const std::string& key);
    void StopWatch(const std::string& key, bool remove);

private:
    struct Watch {
        double milliseconds = 0;  // until it was last stopped
        double since = 0;         // while it runs
        bool isRunning = false;
    };
    Map<std::string, Watch> m_watches;
};
}  // namespace KAVO::Analytic
