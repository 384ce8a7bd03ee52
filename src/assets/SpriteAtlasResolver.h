#pragma once
#include <string>

#include "assets/IResolutionService.h"
#include "engine/bundles/SpriteAtlas.h"
#include "engine/core/Component.h"
#include "engine/core/Map.h"

/// Answers for the game's atlases from the bundles, at the quality that the player chose. The configuration
/// bundle says where each atlas of a level lies.
class SpriteAtlasResolver : public Component {
public:
    struct AssetBundleInfo {
        std::string AssetBundleName, SpriteAtlasName;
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

    /// None before the bundles are there.
    static Ref<SpriteAtlasResolver> Instance();
    void Awake() override;
    /// Every atlas that was ever asked for changes to that level.
    void SetLevel(const std::string& level);
    const std::string& Level() const { return m_level; }
    const Map<std::string, AssetBundleCfg>& GetAllAtlasConfig() const { return m_atlases; }
    void PrintInfo() const;  // what each tag shows, for developers

private:
    void AtlasRegister(std::string tag, AtlasRequests::Answer answer);
    void ApplyLevel(const std::string& tag);

    Map<std::string, AssetBundleCfg> m_atlases;         // by tag
    Map<std::string, AtlasRequests::Answer> m_answers;  // of the tags that were asked for
    Map<std::string, std::string> m_current;            // what each tag waits for, or shows
    Map<std::string, std::string> m_shown;              // the atlas that each tag got last
    std::string m_level, m_defaultLevel;
};
