#pragma once
#include <string>

#include "engine/core/Map.h"

namespace KAVO::Analytic {
/// Logs how long loading takes, with a stopwatch for each name.
/// Given; nothing in the game uses it.
class LoadTimeWatch {
public:
    static LoadTimeWatch& Instance();
    /// A stopped watch continues.
    void StartWatch(const std::string& key);
    void StopWatch(const std::string& key, bool remove);

private:
    struct Watch {
        double milliseconds = 0;  // measured until it was last stopped
        double since = 0;         // when it was started, while it runs
        bool isRunning = false;
    };
    Map<std::string, Watch> m_watches;
};
}  // namespace KAVO::Analytic
