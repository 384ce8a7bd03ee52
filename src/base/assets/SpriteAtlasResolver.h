#pragma once
#include <optional>
#include <string>

#include "assets/LoadAtlasFromBundle.h"
#include "engine/core/Component.h"

/// Supplies the game's atlases from the bundles, in the quality that the player chose. The configuration
/// bundle says where each level's atlases are.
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

    /// What is known about one tag.
    struct AtlasConfig {
        std::optional<AssetBundleCfg> Source;         // none if the configuration lacks it
        AtlasRequests::Answer AtlasRequestCallback;   // none until a sprite of it is used
        std::string Current;                          // the location of the atlas that it waits for, or shows
        std::string ShownAtlasName;                   // name of the latest atlas
        Map<std::string, Shared<SpriteAtlas>> Taken;  // all atlases that it got, by location
    };

    /// None until the bundles are there.
    static Ref<SpriteAtlasResolver> Instance();
    void Awake() override;
    /// Answers a tag's request, now and at each change of the level. Only the first requester is answered.
    void AtlasRegister(std::string tag, AtlasRequests::Answer answer);
    /// Changes every atlas that was ever requested to this level.
    void SetLevel(const std::string& level);
    /// Only for atlases that are requested from now on.
    void SetDefaultLevel(const std::string& level) { m_level = level; }
    const std::string& Level() const { return m_level; }
    /// If a tag shows nothing yet, gives it the atlas of the level that is shipped with every game.
    void LoadDefaultAtlas(const std::string& tag);
    /// Frees the tag's pictures of all other levels.
    void RemoveUnusedTexture(const std::string& tag, const std::string& level);
    /// Deletes every downloaded bundle.
    void Clear();
    const Map<std::string, AtlasConfig>& GetAllAtlasConfig() const { return m_atlases; }
    void PrintInfo() const;  // logs what each tag shows, for developers

private:
    void ApplyLevel(const std::string& tag);
    /// Returns the default level's if the tag has none for this level; null without either.
    const AssetBundleInfo* Find(const std::string& tag, const std::string& level) const;
    void Show(const std::string& tag, const std::string& place, const Shared<SpriteAtlas>& atlas);

    Shared<LoadAtlasFromBundle> m_loader = Make<LoadAtlasFromBundle>();
    Map<std::string, AtlasConfig> m_atlases;  // by tag
    std::string m_level, m_defaultLevel, m_version;
};
