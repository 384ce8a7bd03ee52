#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "engine/drawing/Texture.h"

class DateTime;
struct HttpAnswer;
struct IPersistencyService;

/// Returns the pictures of live events and offers by their address: from memory, otherwise from the disk,
/// otherwise from their server. A new downloader deletes those that weren't used for four days.
class CRMImageDownloader : public Object {
public:
    using Success = Callback<void(Shared<Texture>)>;

    explicit CRMImageDownloader(IPersistencyService& persistencyService);

    /// Calls back at once if the picture is in memory. Passes none if it isn't a PNG or JPEG picture of a
    /// sensible size; doesn't call back if nothing arrives.
    void GetImage(const std::string& url, const Success& success);
    /// Removes it from memory; the file stays.
    void RemoveFromCache(const std::string& url);

private:
    Task<> Obtain(std::string url, std::string path);
    static Task<HttpAnswer> Fetch(std::string url);
    void AddToCache(const std::string& url, Shared<Texture> texture);
    void NoteUsage(const std::string& url);
    void DeleteUnusedTextures();
    Map<std::string, DateTime> LastUsages() const;
    void PersistLastUsages(const Map<std::string, DateTime>& usages);

    IPersistencyService& m_persistencyService;
    Map<std::string, Shared<Texture>> m_textureCache;  // by address
    Map<std::string, List<Success>> m_waiting;         // also by address
};
