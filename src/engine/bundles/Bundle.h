#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/SpriteAtlas.h"

/// A folder of packaged texts and atlases.
class Bundle : public Object {
public:
    explicit Bundle(std::string folder) : m_folder(std::move(folder)) {}

    /// None if there is no such text.
    std::optional<std::string> Text(std::string_view name) const;
    Shared<SpriteAtlas> Atlas(std::string_view name);
    /// Nothing more can be loaded from it. Loaded things stay; on request its atlases lose their pictures.
    void Unload(bool withObjects);

private:
    bool Has(std::string_view file) const;

    std::string m_folder;
    bool m_isUnloaded = false;
    std::vector<Shared<SpriteAtlas>> m_atlases;
};

/// A bundle being loaded: can be polled each frame, or awaited.
class BundleLoad : public Object {
public:
    /// Completes at once: the bundle is in that folder, or the load fails.
    static Shared<BundleLoad> FromFolder(std::string folder);

    const std::string& Address() const { return m_address; }  // where it comes from
    float Progress() const { return m_progress; }
    bool IsDone() const { return m_done.IsDone(); }
    const std::string& Error() const { return m_error; }  // empty unless it failed
    Shared<Bundle> Result() const { return m_bundle; }    // none until it is done, and after a failure
    Task<> Done() const { return m_done.GetTask(); }

private:
    friend class BundleCache;
    Task<> Run(std::string folder, std::string url, std::string name, std::string version);

    float m_progress = 0;
    std::string m_address, m_error;
    Shared<Bundle> m_bundle;
    TaskSource<> m_done;
};

/// Downloads bundles, and keeps a copy of each version below a folder. A bundle's address is
/// that of a folder, whose "index.json" lists its files with sizes and sums: a mismatch is an
/// error, and leaves no copy.
class BundleCache {
public:
    explicit BundleCache(std::string folder) : m_folder(std::move(folder)) {}

    Shared<BundleLoad> Open(std::string url, std::string name, int version) const;
    bool IsCached(std::string_view name, int version) const;
    /// How many bytes a load would download; fails if the address can't be read.
    static Task<int64_t> SizeOf(std::string url);
    /// False if there were no copies.
    bool RemoveAll(std::string_view name) const;

private:
    std::string m_folder;
};
