#include "save/support/Logger.h"

#include <fmt/format.h>

#include <deque>

#include "account/AuthMgr.h"
#include "core/app/Deployment.h"
#include "core/app/Utils.h"
#include "core/game/PlayState.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/Http.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Codecs.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "foundation/logging/LoggerManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/ProgressRecords.h"
#include "save/store/SqliteUtilities.h"
#include "save/store/SyncDataFromDB.h"
#include "server/client/RequestManager.h"

namespace {
constexpr int64_t k_pauseBetween = 4 * 3600, k_pauseOfCheck = 30, k_pauseOfCopies = 120;  // seconds
constexpr double k_uploadTimeout = 120, k_copyTimeout = 600;
constexpr size_t k_breadLines = 200;
constexpr int k_leastPower = 5;  // for a save that is worth copying

struct State {
    std::deque<std::string> _breadBuffer;  // lines
    bool isAutoUploading = false;
    int64_t LastUploadTime = 0, LastPower = 0, LastHeal = 0;  // as reported by the support server
    bool alreadyAutoSave = false;
    int64_t lastAutoSaveTime = 0;
    double previewTime = 0;  // when `TimeLog` was last called
};
State& S() {
    return Static<State>();
}

std::string UserId() {
    return AuthMgr::Instance().GetUserId();
}
/// "anna/fc_1700000000.db"
std::string SaveName() {
    return UserId() + "/fc_" + ToText(DateTime::UtcNow().ToUnixSeconds()) + ".db";
}

/// The database of the current player or, at the login, of the signed-in one.
std::string DatabasePath() {
    if (!PlayState::S().InLoginMode) return SqliteUtilities::GetDBPath(ZoSyncManagerSQLite::DB_NAME);
    return Files::Join(Files::Join(Places::Data(), AuthMgr::Instance().GetGameId()),
                       std::string(ZoSyncManagerSQLite::DB_NAME) + ".db");
}

/// The game's own server identifies players by their session, which no other server may learn.
HttpRequest To(const std::string& server, const std::string& route) {
    const RequestManager& game = RequestManager::Instance();
    HttpRequest request{.url = (server.empty() ? game.Host : server) + route};
    if (server.empty() && !game.Token.empty())
        request.headers.emplace_back("Authorization", "Bearer " + game.Token);
    return request;
}
HttpRequest ToSupport(const std::string& route) {
    return To(Deployment::Get().supportServer, route);
}

Task<std::string> Answer(HttpRequest request) {
    HttpAnswer answer = co_await SendHttp(std::move(request));
    if (!answer.error) co_return answer.body;
    LogWarning(*answer.error);
    co_return *answer.error;
}
}  // namespace

void Logger::LogNetwork(std::string_view text) {
    LoggerManager::Logger().Debug(std::string(text), LoggerManager::NetWorkEventID);
}

void Logger::LogBread(std::string_view text) {
    constexpr double k_toBeijing = 8 * 3600;
    std::deque<std::string>& lines = S()._breadBuffer;
    lines.push_back("[" + DateTime::UtcNow().AddSeconds(k_toBeijing).Text() + "][bread]" + std::string(text) +
                    "\r\n");
    if (lines.size() > k_breadLines) lines.pop_front();
}
std::string Logger::GetBreadBuffer() {
    std::string all;
    for (const std::string& line : S()._breadBuffer) all += line;
    return all;
}
std::string Logger::GetBreadHtml() {
    return Replaced(Replaced(GetBreadBuffer(), "\r\n", "<br>"), "\n", "<br>");
}
void Logger::TimeLog(std::string_view text) {
    double now = Time::Reading();
    LogWarning(fmt::format("+{:.3f}s[TimeLog][{}]{}", now - std::exchange(S().previewTime, now),
                           DateTime::UtcNow().ToUnixSeconds(), text));
}
void Logger::PrintBread() {
    LogWarning(GetBreadBuffer());
}

// ---- Reports ----

namespace {
/// A file that can't be copied is sent as it is: it may be the cause of the failure.
std::string ReadDatabase(const std::string& path) {
    std::string copy = path + ".report";
    try {
        if (!Files::Exists(path)) return "";
        SQLiteHelper(path, false).CopyTo(copy);
        std::string bytes = Files::Read(copy);
        SQLiteHelper::DeleteFile(copy);
        return bytes;
    } catch (const Error&) {
        return Files::TryRead(path).value_or("");
    }
}

constexpr const char* k_type = "multipart/form-data";

Task<> SendReport(std::string name, std::string text, bool withSave, Callback<void(std::string)> callback) {
    std::string user = UserId(), time = ToText(DateTime::UtcNow().ToUnixSeconds());
    HttpRequest request = To(Deployment::Get().reportServer, "/app/upload_exception");
    if (withSave) {
        std::string save = co_await RunOnWorker([path = DatabasePath()] { return ReadDatabase(path); });
        if (!save.empty())
            request.parts.push_back({"data", user + "/fc_" + time + ".db", k_type, std::move(save)});
    }
    request.parts.push_back({"ex", user + "/" + name + "_" + time, k_type, std::move(text)});
    request.parts.push_back({"bread", user + "/bread_" + time, k_type, Logger::GetBreadBuffer()});
    HttpAnswer answer = co_await SendHttp(std::move(request));
    LogInfo(answer.error.value_or(answer.body));
    callback(answer.error.value_or(""));
}
}  // namespace

void Logger::UploadException(std::string_view name, std::string_view message, bool uploadSaveFile,
                             Callback<void(std::string)> callback) {
    LogError(std::string(name) + ": " + std::string(message));
    std::string text = std::string(message) + "\r\n" + StackText();
    // Before the server is known, there is nobody to tell.
    if (RequestManager::Instance().Host.empty()) return callback("no server");
    SendReport(std::string(name), std::move(text), uploadSaveFile, std::move(callback)).Forget();
}

// ---- Copies of the save ----

namespace {
/// The support server's answer to a copy: "true,...", or "false" and when it got the last one.
Task<std::string> CheckUserData(int power, int healedTiles) {
    int64_t now = ZoServices::Now();
    bool isBehind = power < S().LastPower && healedTiles < S().LastHeal;
    if (now - k_pauseBetween < S().LastUploadTime || isBehind) {
        LogInfo("时间不到或者 power低 治愈低");
        co_return "false";
    }
    if (S().isAutoUploading) co_return "false";
    S().LastUploadTime = now - k_pauseBetween + k_pauseOfCheck;
    HttpRequest request = ToSupport("/app/checkUploadSavedata.lua");
    request.form = {{"user_id", UserId()}, {"power", ToText(power)}, {"heal", ToText(healedTiles)}};
    std::string answer = co_await Answer(std::move(request));
    bool isRefused = answer.starts_with("false,");
    if (isRefused) {
        std::vector<std::string_view> parts = Split(answer, ',');
        auto number = [&](size_t at, int64_t present) {
            return TryParse<int64_t>(parts[at]).value_or(present);
        };
        S().LastUploadTime = number(1, S().LastUploadTime);
        if (parts.size() > 3) {
            S().LastPower = number(2, S().LastPower);
            S().LastHeal = number(3, S().LastHeal);
        }
    }
    Logger::LogNetwork(Format("请求服务器自动上传存档 LastUploadTime ={0} res={1} 服务器拒绝={2}",
                              S().LastUploadTime, answer, isRefused));
    co_return answer;
}

Task<ZoSyncManager::PackedSave> PackSave() {
    // At the login the saves may be open, but not yet loaded.
    if (Ref<ZoSyncManager> saves = ZoSyncManager::Instance(); saves && !saves->GetSnapshot().IsEmpty())
        return saves->GetBinarySaveFile();
    return RunOnWorker([path = DatabasePath()] {
        SyncDataFromDB database(path);
        const auto& rows = database.GetData();
        return std::make_shared<SaveDataConvert::Blob>(
            rows ? SaveDataConvert::ConvertZoKeyValuePairs2Bytes(*rows) : SaveDataConvert::Blob());
    });
}

Task<> SendIfWanted(int power, int healedTiles) {
    std::string answer = co_await CheckUserData(power, healedTiles);
    if (answer.starts_with("true,"))
        Logger::LogNetwork("[定时自动存档]结果:" + co_await Logger::UploadUserData(false));
}
}  // namespace

Task<> Logger::AutoUploadUserDate(bool force) {
    int64_t now = ZoServices::Now();
    if (!force && (S().alreadyAutoSave || now - S().lastAutoSaveTime < k_pauseOfCopies)) co_return;
    S().lastAutoSaveTime = now;
    std::optional<std::string> answer = co_await UploadSaveDataBin("fc_auto_save");
    if (!answer) co_return;
    S().alreadyAutoSave = answer->starts_with("success");
    LogNetwork(S().alreadyAutoSave ? "[启动存档]成功" : "[启动存档]自动存档错误" + *answer);
}

Task<std::optional<std::string>> Logger::UploadSaveDataBin(std::string name, std::string userId) {
    Ref<ZoSyncManager> saves = ZoSyncManager::Instance();
    const char* problem = !saves || saves->GetSnapshot().Count() < 2         ? "文件数量不足"
                          : !saves->HasGameStateFile(ZoSaveLoad::HOME_STATS) ? "不包含家园状态文件"
                                                                             : nullptr;
    if (problem) LogWarning(problem);
    if (problem || ZoSaveLoad::GetMetaInfoSaveData().DragonPower < k_leastPower) co_return std::nullopt;
    ZoSyncManager::PackedSave blob = co_await PackSave();
    if (!blob->IsWhole()) co_return std::nullopt;  // it would replace a complete one
    co_return co_await SendSaveDataBin(std::move(name), std::move(blob->bytes), std::move(userId));
}

Task<std::string> Logger::SendSaveDataBin(std::string name, std::string save, std::string userId) {
    HttpRequest request = ToSupport("/app/uploadBinData.lua");
    request.headers.emplace_back("NoData", "False");
    if (!userId.empty()) request.headers.emplace_back("isUserPath", "True");
    if (userId.empty()) userId = UserId();
    request.headers.emplace_back("userID", userId);
    request.parts.push_back({"data", userId + "/" + name + ".db", k_type, std::move(save)});
    request.timeout = k_copyTimeout;
    co_return co_await Answer(std::move(request));
}

void Logger::OfferSave(int power, int healedTiles) {
    SendIfWanted(power, healedTiles).Forget();
    AutoUploadUserDate().Forget();
}

Task<std::string> Logger::UploadUserData(bool byUser) {
    if (S().isAutoUploading) co_return "busy";
    struct Busy {
        ~Busy() { S().isAutoUploading &= byUser; }
        const bool byUser;
    } busy{byUser};
    S().isAutoUploading = !byUser;
    std::string name = SaveName();
    ZoSyncManager::PackedSave blob = co_await PackSave();
    if (!byUser && !blob->IsWhole()) co_return "not whole";
    HttpRequest request = ToSupport("/app/uploadSavedataPost.lua");
    TextPairs& form = request.form.emplace();
    if (!blob->bytes.empty()) {
        form.emplace_back("data", co_await RunOnWorker([blob] { return ToBase64Url(blob->bytes); }));
        form.emplace_back("fileName", name);
    }
    form.emplace_back("NoData", blob->bytes.empty() ? "True" : "False");
    form.emplace_back("userID", UserId());
    form.emplace_back("ByUser", byUser ? "True" : "False");
    if (!byUser) {
        SaveData_HomeStats camp = ZoSaveLoad::LoadHomeStats();
        form.emplace_back("power", ToText(camp.m_dragonPower));
        form.emplace_back("heal", ToText(camp.m_healedLand));
    }
    request.timeout = k_uploadTimeout;
    co_return co_await Answer(std::move(request));
}

Task<std::string> Logger::UploadSaveFile(std::string userId) {
    std::string time = ToText(DateTime::UtcNow().ToUnixSeconds());
    HttpRequest request = ToSupport("/app/upload_save_file");
    std::string save = co_await RunOnWorker([path = DatabasePath()] { return ReadDatabase(path); });
    request.parts.push_back({"data", userId + "/fc_" + time + ".db", k_type, std::move(save)});
    if (!Places::Card().empty())
        request.parts.push_back({"sddata", userId + "/sddata_" + time + ".txt", k_type, Places::Card()});
    request.timeout = k_copyTimeout;
    co_return co_await Answer(std::move(request));
}

Task<std::string> Logger::UploadSaveData(std::string path) {
    HttpRequest request = To(Deployment::Get().testServer, "/app_GM/uploadFile");
    request.parts.push_back(
        {"file", AuthMgr::Instance().GetGameId() + "_" + Files::NameOf(path), k_type, Files::Read(path)});
    request.timeout = k_copyTimeout;
    co_return co_await Answer(std::move(request));
}

// ---- A save that comes back ----

namespace {
Task<std::optional<std::string>> Fetch(HttpRequest request) {
    LogInfo("发送请求");
    HttpAnswer answer = co_await SendHttp(std::move(request));
    if (answer.error) LogError(*answer.error);
    if (answer.status == 404) LogError("没有存档");
    if (answer.error || answer.status != 200) co_return std::nullopt;
    co_return std::move(answer.body);
}

HttpRequest ForSave(const std::string& path) {
    HttpRequest request = ToSupport("/app/downloadBinData.lua");
    request.headers.emplace_back("userID", UserId());
    if (!path.empty()) request.headers.emplace_back("Path", path);
    return request;
}
}  // namespace

Task<HttpAnswer> Logger::FetchSaveDataBin(std::string name) {
    return SendHttp(ForSave(UserId() + "/" + name + ".db"));
}
Task<std::optional<std::string>> Logger::DownloadSaveDataBin(std::string path) {
    return Fetch(ForSave(path));
}
Task<HttpAnswer> Logger::FetchAutoSave(std::string userId, std::string file) {
    return SendHttp(To(Deployment::Get().testServer, "/app_GM/auto_savedata/download_savedata?uid=" +
                                                         EscapeUrl(userId) + "&md=" + EscapeUrl(file)));
}
Task<std::optional<std::string>> Logger::DownloadBrokenStore() {
    return Fetch(ToSupport("/fc_db_invalid.db"));
}

namespace {
void ShowProgress(float share) {
    Utils::ShowLoadingInfo(Localization::Get("Script/LoadingSaveDataFromServer") + "\n" +
                           Format("{0:N2}%", share * 100));
}
/// Empty if this game can read the save.
std::string ProblemOf(const std::string& save) {
    try {
        SaveDataConvert::Unpack(save);
        return "";
    } catch (const InvalidSaveDataFormat&) {
        return "\nServer Version is Greater!";
    } catch (const std::exception& error) {
        LogError(error.what());
        return SaveDataConvert::IsDatabase(save) ? "\nDBVersion is too old" : "\nDecompress Error";
    }
}
}  // namespace

Task<std::optional<std::string>> Logger::LoadSaveDataFromServer(std::string path, double timeout) {
    std::string failed = Localization::Get("Script/LoadUserDataFromServerError");
    if (path.empty()) co_return failed;
    HttpRequest request = To("", "/obj/download_uid?id=" + RequestManager::QueryValue(path));
    request.headers.emplace_back("userID", UserId());
    request.headers.emplace_back("Path", path);
    request.timeout = timeout;
    request.onDownload = &ShowProgress;
    LogInfo("DownloadSaveDataBin use new: " + request.url);
    LogInfo("发送请求");
    ShowProgress(0);
    HttpAnswer answer = co_await SendHttp(std::move(request));
    Utils::HideLoadingInfo();
    if (answer.error) LogWarning(*answer.error);
    if (answer.status == 404) LogError("没有存档");
    if (answer.error || answer.status != 200) co_return failed;
    LogInfo("收到存档");
    if (std::string problem = ProblemOf(answer.body); !problem.empty()) co_return failed + problem;
    Utils::LoadBinaryDate(std::move(answer.body), "从服务器载入新存档").Forget();
    co_return std::nullopt;
}
