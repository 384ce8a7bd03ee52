#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Task.h"

struct ZoKeyValuePair;

/// Small questions to the machine and to the game's server.
struct Utils {
    static int GetProcessorCount();  // those that the worker pool uses
    /// Remembers when the game was first started.
    static void TryFirstInstall();
    static std::string GetInstallTime();

    static std::string GetPlatformName();  // with the channel through which the game came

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
    static std::string GetReviewURL();
    /// What the last answer was, or what the device's switch says.
    static bool IsInReview_Android();

    // Unix seconds by the device's clock.
    static int64_t GetNowStamp();
    static int64_t GetNextDayStamp();

    /// Places on rings about the start, the first straight above it.
    static std::vector<Vector3> GetPositionListRound(Vector3 start, float distance, float count,
                                                     bool includeStart);
    /// One ring for each distance, with its count.
    static std::vector<Vector3> GetPositionListRound(Vector3 start, const std::vector<float>& distances,
                                                     const std::vector<float>& counts, bool includeStart);
    static Vector3 ApplyRotation2Vector(Vector3 vector, float degrees);  // against the clock

    /// True when the task ended first. The time stands still while the time scale is 0.
    static Task<bool> WaitTaskCompleteOrTimeout(Task<> task, int milliseconds);

    /// Covers the screen while something takes long.
    static void ShowLoadingInfo(std::string_view text);
    static void HideLoadingInfo();

    /// Asks whether a save may take the place of the present one, and says what it is worth.
    static std::string SaveQuestion(const std::vector<ZoKeyValuePair>& files);
    /// Shows what a packed save is worth and, when the player agrees, puts it in the place of the present
    /// one: the whole of it or nothing. The old database stays beside the new one as "fc_db.db.replaced".
    /// None is answered by a toast. The note is for the log server.
    static Task<> LoadBinaryDate(std::optional<std::string> save, std::string note = "从本地加载二进制存档");

    /// For developers: a report like that of a crash.
    static void TryThrowException(std::string_view text);
};
