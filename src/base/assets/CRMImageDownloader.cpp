#include "assets/CRMImageDownloader.h"

#include <set>

#include "core/app/Deployment.h"
#include "engine/core/Event.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/Http.h"
#include "engine/text/DateTime.h"
#include "save/store/IPersistencyService.h"
#include "save/store/ZoFileHandler.h"

namespace {
constexpr const char* k_lastUsages = "crm_images_last_usages";
constexpr int k_retries = 3;
constexpr double k_cooldownHours = 96;
constexpr size_t k_largestFile = 8 << 20;  // bytes
constexpr int k_longestSide = 4096;        // pixels

/// The picture's own file, named by the end of its address. Empty if that isn't the name of a picture:
/// addresses come from outside.
std::string PathOf(std::string_view url) {
    std::string_view name = url.substr(url.rfind('/') + 1);
    bool isPicture = ZoFileUtilities::HasExtension(name, "png") || ZoFileUtilities::HasExtension(name, "jpg");
    if (!isPicture || name.size() > 200 || name.find('\0') != name.npos) return {};
    return Places::Data() + "/CRMImages/" + std::string(name);
}

// On a worker: pictures come from outside, and may be large or damaged.

/// None if it can't be a picture of an offer.
Shared<Texture> Decode(std::string_view file) {
    std::optional<Image> image = Image::Decode(file, k_longestSide);
    return image ? Make<Texture>(std::move(*image)) : nullptr;
}

struct Stored {
    Shared<Texture> picture;
    /// The built-in server gives out the pictures in the game's package, and an update can change one without
    /// renaming it. Times don't show that, because a package is older than its installation. If another
    /// server has a different one by that name, each downloader fetches it again.
    bool isOutdated = false;
};
/// Loads a stored picture. A file that can't be read is deleted, so that it is fetched again.
Stored Load(const std::string& path, const std::string& inPackage) {
    std::optional<std::string> file = Files::TryRead(path);
    if (!file) return {};
    Shared<Texture> picture = Decode(*file);
    if (!picture) ZoFileHandler::Delete(path);
    return {picture, Files::TryRead(inPackage).value_or(*file) != *file};
}

/// A picture that can't be stored is still shown.
Shared<Texture> Keep(const std::string& path, std::string_view file) {
    Shared<Texture> picture = Decode(file);
    if (picture && ZoFileHandler::MakeFolder(Files::FolderOf(path))) ZoFileHandler::Write(path, file);
    return picture;
}
}  // namespace

CRMImageDownloader::CRMImageDownloader(IPersistencyService& persistencyService)
    : m_persistencyService(persistencyService) {
    DeleteUnusedTextures();
}

// ---- When each picture was last used; all downloaders share the record ----

Map<std::string, DateTime> CRMImageDownloader::LastUsages() const {
    return FromJsonText<Map<std::string, DateTime>>(m_persistencyService.GetString(k_lastUsages))
        .value_or(Map<std::string, DateTime>());
}
void CRMImageDownloader::PersistLastUsages(const Map<std::string, DateTime>& usages) {
    m_persistencyService.SetString(k_lastUsages, ToJson(usages).Text(), true);
}

void CRMImageDownloader::DeleteUnusedTextures() {
    Map<std::string, DateTime> usages = LastUsages(), kept;
    std::set<std::string> used;  // files, as several addresses may lead to the same one
    for (const auto& [url, time] : usages)
        if (DateTime::UtcNow().SecondsSince(time) <= k_cooldownHours * 3600) {
            kept.Add(url, time);
            used.insert(PathOf(url));
        }
    for (const auto& usage : usages)
        if (std::string path = PathOf(usage.key); !path.empty() && !used.contains(path))
            ZoFileHandler::Delete(path);
    if (kept.Count() < usages.Count()) PersistLastUsages(kept);
}

void CRMImageDownloader::AddToCache(const std::string& url, Shared<Texture> texture) {
    m_textureCache.Set(url, std::move(texture));
    NoteUsage(url);
}
void CRMImageDownloader::RemoveFromCache(const std::string& url) {
    if (m_textureCache.Remove(url)) NoteUsage(url);
}
void CRMImageDownloader::NoteUsage(const std::string& url) {
    Map<std::string, DateTime> usages = LastUsages();
    usages.Set(url, DateTime::UtcNow());
    PersistLastUsages(usages);
}

// ---- Getting a picture ----

void CRMImageDownloader::GetImage(const std::string& url, const Success& success) {
    if (const Shared<Texture>* cached = m_textureCache.Find(url)) return success(Shared<Texture>(*cached));
    std::string path = PathOf(url);
    if (path.empty()) {
        LogWarning("the address of an offer's picture doesn't name a picture: " + WithoutQuery(url));
        return success(nullptr);
    }
    List<Success>& waiting = m_waiting.GetOrAdd(url);
    waiting.Add(success);
    if (waiting.Count() == 1) Obtain(url, path).Forget();
}

Task<> CRMImageDownloader::Obtain(std::string url, std::string path) {
    std::string inPackage = Places::Package() + "/events/" + Files::NameOf(path);
    Stored stored = co_await RunOnWorker([=] { return Load(path, inPackage); });
    Shared<Texture> picture = stored.picture;
    if (picture && !stored.isOutdated) {
        LogWarning("活动url=" + WithoutQuery(url) + "从本地加载" + path);
    } else {
        LogWarning("准备下载" + WithoutQuery(url));
        HttpAnswer answer = co_await Fetch(url);
        for (int attempt = 1; answer.error; ++attempt) {
            LogWarning("Cannot download offer image! Reason: " + *answer.error);
            if (picture) break;  // the old one will do
            if (attempt > k_retries) {
                m_waiting.Remove(url);
                co_return;
            }
            co_await DelayUnscaled((attempt + 1) * (attempt + 1));
            answer = co_await Fetch(url);
        }
        if (!answer.error) {
            LogWarning("活动url=" + WithoutQuery(url) + "下载完毕");
            Shared<Texture> fetched =
                co_await RunOnWorker([path, file = std::move(answer.body)] { return Keep(path, file); });
            if (fetched) picture = fetched;
        }
    }
    if (picture) AddToCache(url, picture);
    List<Success> waiting = m_waiting.Get(url);
    m_waiting.Remove(url);
    for (const Success& success : waiting.Items()) {
        try {
            success(picture);
        } catch (...) {
            ReportCaughtError("a listener of an offer's picture");
        }
    }
}

Task<HttpAnswer> CRMImageDownloader::Fetch(std::string url) {
    const Deployment& deployment = Deployment::Get();
    std::string old = deployment.oldImageServer + "/Game/Fen/Event/";
    if (!deployment.oldImageServer.empty() && !deployment.imageNetwork.empty() && url.starts_with(old)) {
        HttpAnswer copy =
            co_await SendHttp({.url = deployment.imageNetwork + "/Images/" + url.substr(old.size()),
                               .timeout = 60,
                               .largestAnswer = k_largestFile});
        if (!copy.error) co_return copy;
    }
    co_return co_await SendHttp({.url = url, .timeout = 30, .largestAnswer = k_largestFile});
}
