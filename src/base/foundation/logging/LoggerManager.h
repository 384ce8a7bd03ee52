#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/CategoryLogger.h"

class FormatValue;
class NetworkLogSink;

/// The game's loggers. Entries marked with one of the five events go to the log server, once
/// a player is signed in.
class LoggerManager {
public:
    static inline const LogEventId NetWorkEventID{9999, "FOR_NETWORK"};
    static inline const LogEventId NetWorkCurrencyID{9998, "FOR_NETWORK_CURRENCY"};
    static inline const LogEventId NetWorkIronSourceID{9997, "FOR_NETWORK_IronSource"};  // ads
    static inline const LogEventId NetWorkActionID{9996, "FOR_NETWORK_Action"};
    static inline const LogEventId NetWorkGoalID{9995, "FOR_NETWORK_Goal"};
    static constexpr int k_events = 5;
    using Addresses = std::array<std::vector<std::string>, k_events>;  // per event, in the order above

    static void Init(Addresses addresses);
    /// Loggers made from now on also send to this address. Ignored for other events.
    static void AppendUrl(const LogEventId& event, const std::string& address);

    static const CategoryLogger& Logger();
    static CategoryLogger GetLogger(std::string_view category);
    template <class T>
    static CategoryLogger GetLogger() {
        return GetLogger(Demangled(typeid(T).name()));
    }

    /// The current player, for the log server; an empty text is a player without an id, none is nobody. Set
    /// by the accounts; called on the main thread.
    static void SetPlayer(std::optional<std::string> (*userId)());

private:
    static void UpdateLoggerFactory();
};

/// Marks the progress of the start, for the log server.
struct AnalyticsUtils {
    static void Debug2ServerTimeStamp(std::string_view text);
    static void Debug2ServerTimeStamp(std::string_view format, const FormatValue& argument);
};
