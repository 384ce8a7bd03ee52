#include "assets/Register.h"

#include "assets/Component_BundleDownloadIndicator.h"
#include "assets/Component_ResolutionChange.h"
#include "assets/Component_ResolutionDownload.h"
#include "assets/IBundleMgr.h"
#include "assets/ProgressItem.h"
#include "assets/SpriteAtlasResolver.h"
#include "assets/SpriteAtlasSettings.h"
#include "assets/TickMgr.h"
#include "core/services/ServiceLocator.h"
#include "data/ContentForms.h"
#include "engine/bundles/SpriteAtlas.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"

void RegisterAssets() {
    AddAssetOptions();
    RegisterComponent<Component_ResolutionChange>();
    RegisterComponent<Component_ResolutionDownload>();
    RegisterComponent<Component_BundleDownloadIndicator>();
    RegisterComponent<ProgressItem>();
    RegisterComponent<TickMgr>();
    RegisterSettings<SpriteAtlasSettings>("SpriteAtlasSettings");
    // The player's quality isn't known yet. Most have the usual one, so their pictures aren't read twice.
    Scenes::BeforeFirst(
        [] { AtlasRequests::AnswerFrom(Files::Join(Places::Package(), "streaming/bindAB/pack_mid")); });
    Console::AddValue("quality", [] {
        auto* resolutions = ServiceLocator::Instance().TryGetService<IResolutionService>();
        return resolutions ? EnumText(resolutions->QueryCurrentResolution()) : std::string();
    });
    // SetAtlasLevel LEVEL: "low", "mid" or "high" pictures until the player chooses.
    Console::AddCommand("SetAtlasLevel", [](const std::vector<std::string>& words) {
        Ref<SpriteAtlasResolver> atlases = SpriteAtlasResolver::Instance();
        if (!atlases) return;
        ServiceLocator::Instance().GetService<IBundleMgr>().LoadBundle("pack_" + words.at(0));
        atlases->SetLevel(words.at(0));
    });
    // missing QUALITY TROUBLE: pretends that its pictures must be downloaded first, with a `BundleLoadTest`.
    Console::AddCommand("missing", [](const std::vector<std::string>& words) {
        auto& services = ServiceLocator::Instance();
        services.GetService<IResolutionService>().SetResolutionState(
            ParseEnum<ResolutionEnum>(words.at(0)).value(), ResolutionStatue::Unload);
        services.GetService<IBundleMgr>().SetBundleLoadTest(ParseEnum<BundleLoadTest>(words.at(1)).value());
    });
}
