#include "assets/Register.h"

#include "assets/Component_BundleDownloadIndicator.h"
#include "assets/Component_ResolutionChange.h"
#include "assets/Component_ResolutionDownload.h"
#include "engine/bundles/SpriteAtlas.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"

void RegisterAssets() {
    RegisterComponent<Component_ResolutionChange>();
    RegisterComponent<Component_ResolutionDownload>();
    RegisterComponent<Component_BundleDownloadIndicator>();
    Scenes::BeforeFirst(
        [] { AtlasRequests::AnswerFrom(Files::Join(Places::Package(), "streaming/bindAB/pack_high")); });
}
