#include "assets/CRMImageDownloader.h"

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
constexpr int k_largestSide = 4096;        // pixels

/// The picture's own file, named by the end of its address. Empty where that is no name of a picture:
/// addresses come from outside.
std::string PathOf(std::string_view url) {
    std::string_view name = url.substr(url.rfind('/') + 1);
    bool isPicture = ZoFileUtilities::HasExtension(name, "png") || ZoFileUtilities::HasExtension(name, "jpg");
    if (!isPicture || name.size() > 200 || name.find('\0') != name.npos) return {};
    return Places::Data() + "/CRMImages/" + std::string(name);
}

/// None for what can't be a picture of an offer.
std::optional<Image> Decode(std::string_view file) {
    int side = Image::LargerSideOf(file);
    return side > 0 && side <= k_largestSide ? Image::Decode(file) : std::nullopt;
}

/// A picture that can't be kept is still shown.
void Store(const std::string& path, std::string_view file) {
    try {
        Files::MakeFolder(Files::FolderOf(path));
        Files::Replace(path, file);
    } catch (const FileError& error) {
        LogError(error.what());
    }
}
}  // namespace

CRMImageDownloader::CRMImageDownloader(IPersistencyService& persistencyService)
    : m_persistencyService(persistencyService) {
    DeleteUnusedTextures();
}

// ---- When each picture was used last; all downloaders share the record ----

Map<std::string, DateTime> CRMImageDownloader::LastUsages() const {
    return FromJsonText<Map<std::string, DateTime>>(m_persistencyService.GetString(k_lastUsages))
        .value_or(Map<std::string, DateTime>());
}
void CRMImageDownloader::PersistLastUsages(const Map<std::string, DateTime>& usages) {
    m_persistencyService.SetString(k_lastUsages, ToJson(usages).Text(), true);
}

void CRMImageDownloader::DeleteUnusedTextures() {
    Map<std::string, DateTime> usages = LastUsages(), kept;
    for (const auto& [url, used] : usages) {
        if (DateTime::UtcNow().SecondsSince(used) <= k_cooldownHours * 3600)
            kept.Add(url, used);
        else if (std::string path = PathOf(url); !path.empty())
            ZoFileHandler::Delete(path);
    }
    if (kept.Count() < usages.Count()) PersistLastUsages(kept);
}

void CRMImageDownloader::AddToCache(const std::string& url, Shared<Texture> texture) {
    m_textureCache.Set(url, std::move(texture));
    Map<std::string, DateTime> usages = LastUsages();
    usages.Set(url, DateTime::UtcNow());
    PersistLastUsages(usages);
}

// ---- Getting one ----

void CRMImageDownloader::GetImage(const std::string& url, const Success& success) {
    if (const Shared<Texture>* cached = m_textureCache.Find(url)) return success(Shared<Texture>(*cached));
    std::string path = PathOf(url);
    if (path.empty()) {
        LogWarning("the address of an offer's picture names no picture: " + WithoutQuery(url));
        return success(nullptr);
    }
    if (std::optional<std::string> file = Files::TryRead(path)) {
        LogWarning("活动url=" + WithoutQuery(url) + "从本地加载" + path);
        if (std::optional<Image> image = Decode(*file)) {
            auto texture = Make<Texture>(std::move(*image));
            AddToCache(url, texture);
            return success(texture);
        }
    }
    List<Success>& waiting = m_waiting.GetOrAdd(url);
    waiting.Add(success);
    if (waiting.Count() > 1) return;
    LogWarning("准备下载" + WithoutQuery(url));
    DownloadImage(url).Forget();
}

Task<> CRMImageDownloader::DownloadImage(std::string url) {
    HttpAnswer answer = co_await Fetch(url);
    for (int attempt = 1; answer.error; ++attempt) {
        LogWarning("Cannot download offer image! Reason: " + *answer.error);
        if (attempt > k_retries) {
            m_waiting.Remove(url);
            co_return;
        }
        co_await DelayUnscaled((attempt + 1) * (attempt + 1));
        answer = co_await Fetch(url);
    }
    LogWarning("活动url=" + WithoutQuery(url) + "下载完毕");
    auto texture = co_await RunOnWorker([file = answer.body] {
        std::optional<Image> image = Decode(file);
        return image ? Make<Texture>(std::move(*image)) : nullptr;
    });
    if (texture) {
        Store(PathOf(url), answer.body);
        AddToCache(url, texture);
    }
    List<Success> waiting = m_waiting.Get(url);
    m_waiting.Remove(url);
    for (const Success& success : waiting.Items()) {
        try {
            success(texture);
        } catch (...) {
            ReportCaughtError("who waits for an offer's picture");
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
