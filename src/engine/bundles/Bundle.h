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

    /// None for a missing one.
    std::optional<std::string> Text(std::string_view name) const;
    Shared<SpriteAtlas> Atlas(std::string_view name);
    /// Nothing more comes out of it. What came stays, or on request its atlases lose their pictures too.
    void Unload(bool withObjects);

private:
    bool Has(std::string_view file) const;

    std::string m_folder;
    bool m_isUnloaded = false;
    std::vector<Shared<SpriteAtlas>> m_atlases;
};

/// A bundle on its way: asked each frame, or awaited.
class BundleLoad : public Object {
public:
    /// Done at once: the bundle lies in that folder, or fails without it.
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

/// Fetches bundles and keeps a copy of each version below a folder. The address of a bundle names a folder,
/// whose "index.json" lists its files with their sizes and sums: what doesn't match is an error and leaves no
/// copy.
class BundleCache {
public:
    explicit BundleCache(std::string folder) : m_folder(std::move(folder)) {}

    Shared<BundleLoad> Open(std::string url, std::string name, int version) const;
    bool IsCached(std::string_view name, int version) const;
    /// How many bytes a load would fetch; fails when the address can't be read.
    static Task<int64_t> SizeOf(std::string url);
    /// False when nothing was kept.
    bool RemoveAll(std::string_view name) const;

private:
    std::string m_folder;
};
