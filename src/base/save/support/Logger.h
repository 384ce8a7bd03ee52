#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Task.h"
#include "engine/platform/Device.h"

struct HttpAnswer;

/// What player support learns about the game: log lines, failure reports, and copies of the save. Also brings
/// back saves that they have repaired.
struct Logger {
    /// Sends a line to the log server.
    static void LogNetwork(std::string_view text);

    // Adds a line to the history that goes with failure reports: scenes, popups and saves leave one each.
    static void LogBread(std::string_view text);
    static std::string GetBreadBuffer();
    static std::string GetBreadHtml();
    static void PrintBread();
    /// Logs a warning on the device, with the time since the previous one or the start.
    static void TimeLog(std::string_view text);

    /// Reports a failure under a name, with the stack and, on request, with the player's save database. Tells
    /// the callback why the report didn't arrive; empty if it did.
    static void UploadException(std::string_view name, std::string_view message, bool uploadSaveFile,
                                Callback<void(std::string)> callback = {});

    /// Sends copies of the save, as often as the support server wants them. Called after each flush.
    static void OfferSave(int power, int healedTiles);
    /// Adds the current save to those copies, only once per run unless forced.
    static Task<> AutoUploadUserDate(bool force = false);
    /// Sends the current save, or the one on disk if none is open; returns the server's answer.
    static Task<std::string> UploadUserData(bool byUser);

    /// Fetches a save by its path and lets the player decide about it. Returns the reason if it fails.
    static Task<std::optional<std::string>> LoadSaveDataFromServer(std::string path, double timeout);

    /// Stores a packed save with the player's others on the support server, under that name. Returns the
    /// server's answer, which begins with "success", or why nothing arrived.
    static Task<std::string> SendSaveDataBin(std::string name, std::string save, std::string userId = {});
    /// The latest one sent under that name.
    static Task<HttpAnswer> FetchSaveDataBin(std::string name);

    // ---- For developers ----
    /// Sends the current save under that name, for another player on request, and returns the server's
    /// answer; none if the save isn't worth copying.
    static Task<std::optional<std::string>> UploadSaveDataBin(std::string name, std::string userId = {});
    /// The player's save with that name on the support server, or otherwise the newest;
    /// none if there is none.
    static Task<std::optional<std::string>> DownloadSaveDataBin(std::string path);
    /// A slot's save, as the test server sends it.
    static Task<HttpAnswer> FetchAutoSave(std::string userId, std::string file);
    /// Fetches a database that can't be read.
    static Task<std::optional<std::string>> DownloadBrokenStore();
    /// Sends the save's database as it is, and the storage card's path; returns the server's answer.
    static Task<std::string> UploadSaveFile(std::string userId);
    /// Sends a file to the test server; returns its answer.
    static Task<std::string> UploadSaveData(std::string path);

    static bool IsSupportAstc() { return Device::CanReadAstc(); }
};
