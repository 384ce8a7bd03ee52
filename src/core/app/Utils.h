#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Task.h"

/// Small questions to the machine and to the game's server.
struct Utils {
    /// For the worker pool: all processors but one, 1 to 5.
    static int GetProcessorCount();
    /// Remembers when the game was first started.
    static void TryFirstInstall();
    static std::string GetInstallTime();
    /// Negative, 0 or positive, as versions such as "1.10" and "1.9" compare. An empty one is the running
    /// game's. Throws `FormatError` for a text that is no version.
    static int CompareAppVersions(std::string_view a, std::string_view b);

    // Each gives none when no proper answer comes.

    /// With what the server wants to know of the game: version, language, platform.
    static std::string AppendURLWithCommonParams(const std::string& address);
    /// The parts of the answer: whether there is news, and of which kind.
    static Task<std::optional<std::vector<std::string>>> CheckNoticeStatus();
    struct EventWorldMapDef {
        std::string worldMap;
        int64_t startTime, endTime;
    };
    static Task<std::optional<std::vector<EventWorldMapDef>>> CheckWorldMapEvent();
    static Task<std::optional<std::string>> RequestTimeBundleDefinition();
    /// Whether the game may show videos of its own: "1" is yes.
    static Task<std::optional<std::string>> CheckRewardVideo();
    /// Whether a store is looking at this version; then some things stay hidden. Once it is through, nobody
    /// asks again.
    static Task<bool> CheckInReview();
    static bool IsInReview();

    // Unix seconds by the local clock.
    static int64_t GetNowStamp();
    static int64_t GetNextDayStamp();

    /// Places on rings about the start, the first straight above it.
    static std::vector<Vector3> GetPositionListRound(Vector3 start, float distance, float count,
                                                     bool includeStart);
    /// One ring for each distance, with its count.
    static std::vector<Vector3> GetPositionListRound(Vector3 start, const std::vector<float>& distances,
                                                     const std::vector<float>& counts, bool includeStart);
    /// Places on the board, from one cell to the right; after each full row from the row below. 0 keeps one
    /// row.
    static std::vector<Vector3> GetPositionLine(int startX, int startY, int rowLength, int count);

    /// The game's page in the store; a desktop has none, so it is only logged.
    static void OpenFablecrestStorePage();
};
