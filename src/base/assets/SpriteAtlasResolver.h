#pragma once
#include <optional>
#include <string>

#include "assets/LoadAtlasFromBundle.h"
#include "engine/core/Component.h"

/// Answers for the game's atlases from the bundles, at the quality that the player chose. The configuration
/// bundle says where each atlas of a level lies.
class SpriteAtlasResolver : public Component {
public:
    struct AssetBundleInfo {
        std::string AssetBundleName, SpriteAtlasName;
        std::string Place() const { return AssetBundleName + "/" + SpriteAtlasName; }
        static void Describe(Fields<AssetBundleInfo>& fields) {
            fields.Add<&AssetBundleInfo::AssetBundleName>().Add<&AssetBundleInfo::SpriteAtlasName>();
        }
    };
    struct AssetBundleCfg {
        std::string SpriteAtlasName;
        Map<std::string, AssetBundleInfo> Levels;
        static void Describe(Fields<AssetBundleCfg>& fields) {
            fields.Add<&AssetBundleCfg::SpriteAtlasName>().Add<&AssetBundleCfg::Levels>();
        }
    };

    /// What is known of one tag.
    struct AtlasConfig {
        std::optional<AssetBundleCfg> Source;         // none: the configuration lacks it
        AtlasRequests::Answer AtlasRequestCallback;   // none until a sprite of it is used
        std::string Current;                          // the place of the atlas that it waits for, or shows
        std::string ShownAtlasName;                   // of the atlas that it got last
        Map<std::string, Shared<SpriteAtlas>> Taken;  // all that it got, by their places
    };

    /// None before the bundles are there.
    static Ref<SpriteAtlasResolver> Instance();
    void Awake() override;
    /// Answers a tag's request, now and at each change of the level. Only the first who asks for it hears.
    void AtlasRegister(std::string tag, AtlasRequests::Answer answer);
    /// Every atlas that was ever asked for changes to that level.
    void SetLevel(const std::string& level);
    /// Only for atlases that are asked for from now on.
    void SetDefaultLevel(const std::string& level) { m_level = level; }
    const std::string& Level() const { return m_level; }
    /// Gives a tag that shows nothing yet its atlas of the level that every game is shipped with.
    void LoadDefaultAtlas(const std::string& tag);
    /// Frees the pictures of a tag that are not those of a level.
    void RemoveUnusedTexture(const std::string& tag, const std::string& level);
    /// Deletes every bundle that was fetched.
    void Clear();
    const Map<std::string, AtlasConfig>& GetAllAtlasConfig() const { return m_atlases; }
    void PrintInfo() const;  // what each tag shows, for developers

private:
    void ApplyLevel(const std::string& tag);
    /// The default level's where the tag has none of that level; null without either.
    const AssetBundleInfo* Find(const std::string& tag, const std::string& level) const;
    void Show(const std::string& tag, const std::string& place, const Shared<SpriteAtlas>& atlas);

    Shared<LoadAtlasFromBundle> m_loader = Make<LoadAtlasFromBundle>();
    Map<std::string, AtlasConfig> m_atlases;  // by tag
    std::string m_level, m_defaultLevel, m_version;
};
