#include "assets/Register.h"

#include "engine/bundles/SpriteAtlas.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"

void RegisterAssets() {
    Scenes::BeforeFirst(
        [] { AtlasRequests::AnswerFrom(Files::Join(Places::Package(), "streaming/bindAB/pack_high")); });
}
