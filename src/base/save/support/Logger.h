#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Task.h"
#include "engine/platform/Device.h"

struct HttpAnswer;

/// What those who help players learn of the game: a line now and then, reports of failures, and copies of the
/// save. And the way back, for a save that they have mended.
struct Logger {
    /// A line for the log server.
    static void LogNetwork(std::string_view text);

    // What happened before a failure goes with its report: scenes, popups and saves leave a line each.
    static void LogBread(std::string_view text);
    static std::string GetBreadBuffer();
    static std::string GetBreadHtml();
    static void PrintBread();
    /// A warning in the device's log that tells how long ago the one before was, else the start.
    static void TimeLog(std::string_view text);

    /// Reports a failure under a name, with the stack and, when asked, with the player's save database.
    /// Answers why the report didn't arrive; an empty text when it did.
    static void UploadException(std::string_view name, std::string_view message, bool uploadSaveFile,
                                Callback<void(std::string)> callback = {});

    /// Sends copies of the save, as often as the support server wants them. Called after each flush.
    static void OfferSave(int power, int healedTiles);
    /// Puts the present save beside those copies, once a run, unless it is forced.
    static Task<> AutoUploadUserDate(bool force = false);
    /// Sends the present save, or that on the disk while it isn't open; answers what the server said.
    static Task<std::string> UploadUserData(bool byUser);

    /// Fetches a save by its path and has the player decide about it. Gives the reason when it doesn't come.
    static Task<std::optional<std::string>> LoadSaveDataFromServer(std::string path, double timeout);

    /// Puts a packed save among the player's there, under that name. Answers what the server said, which
    /// begins with "success", or why nothing arrived.
    static Task<std::string> SendSaveDataBin(std::string name, std::string save, std::string userId = {});
    /// The one that was sent last under that name.
    static Task<HttpAnswer> FetchSaveDataBin(std::string name);

    // ---- For developers ----
    /// Sends the present save under that name, for another player on request, and answers what the server
    /// said; none for a save that isn't worth a copy.
    static Task<std::optional<std::string>> UploadSaveDataBin(std::string name, std::string userId = {});
    /// The save of that name that the support server has of the player, else the newest; none when there is
    /// none.
    static Task<std::optional<std::string>> DownloadSaveDataBin(std::string path);
    /// A slot's save as the server for tests hands it out.
    static Task<HttpAnswer> FetchAutoSave(std::string userId, std::string file);
    /// A database that can't be read.
    static Task<std::optional<std::string>> DownloadBrokenStore();
    /// Sends the save's database as it is, and where the storage card lies; answers what the server said.
    static Task<std::string> UploadSaveFile(std::string userId);
    /// Sends a file to the server for tests; answers what that said.
    static Task<std::string> UploadSaveData(std::string path);

    static bool IsSupportAstc() { return Device::CanReadAstc(); }
};
