#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Task.h"

struct ZoKeyValuePair;

/// Small queries to the device and the game's server.
struct Utils {
    static int GetProcessorCount();  // as many as the worker pool uses
    /// Remembers when the game was first started.
    static void TryFirstInstall();
    static std::string GetInstallTime();

    static std::string GetPlatformName();  // followed by the channel that the game was installed from

    // Each returns none without a valid answer.

    /// Adds what the server wants to know about the game: version, language, platform.
    static std::string AppendURLWithCommonParams(const std::string& address);
    /// The parts of the answer: whether there is news, and what kind.
    static Task<std::optional<std::vector<std::string>>> CheckNoticeStatus();
    struct EventWorldMapDef {
        std::string worldMap;
        int64_t startTime, endTime;
    };
    static Task<std::optional<std::vector<EventWorldMapDef>>> CheckWorldMapEvent();
    static Task<std::optional<std::string>> RequestTimeBundleDefinition();
    /// Whether the game may show its own videos: "1" means yes.
    static Task<std::optional<std::string>> CheckRewardVideo();
    /// Whether a store is still reviewing this version, which hides some things. Once it has passed, the
    /// server isn't asked again.
    static Task<bool> CheckInReview();
    static std::string GetReviewURL();
    /// The last answer, or what the device's switch says.
    static bool IsInReview_Android();

    // Unix seconds by the device's clock.
    static int64_t GetNowStamp();
    static int64_t GetNextDayStamp();

    /// Points on rings around the start, the first one straight above it.
    static std::vector<Vector3> GetPositionListRound(Vector3 start, float distance, float count,
                                                     bool includeStart);
    /// One ring per distance, each with its count.
    static std::vector<Vector3> GetPositionListRound(Vector3 start, const std::vector<float>& distances,
                                                     const std::vector<float>& counts, bool includeStart);
    static Vector3 ApplyRotation2Vector(Vector3 vector, float degrees);  // counterclockwise

    /// True when the task ended first. The time stands still while the time scale is 0.
    static Task<bool> WaitTaskCompleteOrTimeout(Task<> task, int milliseconds);

    /// Covers the screen during something that takes long.
    static void ShowLoadingInfo(std::string_view text);
    static void HideLoadingInfo();

    /// The question whether a save may replace the current one, with what it is worth.
    static std::string SaveQuestion(const std::vector<ZoKeyValuePair>& files);
    /// Shows what a packed save is worth and, if the player agrees, replaces the current one with it: all of
    /// it or nothing. The old database is kept beside the new one as "fc_db.db.replaced". Without a save, a
    /// toast says so. The note is for the log server.
    static Task<> LoadBinaryDate(std::optional<std::string> save, std::string note = "从本地加载二进制存档");

    /// For developers: sends a report like that of a crash.
    static void TryThrowException(std::string_view text);
};
