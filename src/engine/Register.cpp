#include "engine/Register.h"

#include "engine/audio/Register.h"
#include "engine/bundles/SpriteAtlas.h"
#include "engine/drawing/Register.h"
#include "engine/input/Register.h"
#include "engine/motion/Register.h"
#include "engine/net/Register.h"
#include "engine/picking/Register.h"
#include "engine/platform/Register.h"
#include "engine/script/Register.h"
#include "engine/templates/SceneLoader.h"
#include "engine/ui/Ui.h"

void RegisterEngine() {
    RegisterAudio();
    RegisterBundles();
    RegisterInput();
    RegisterMotion();
    RegisterPicking();
    RegisterScript();
    RegisterTemplates();
    RegisterUi();
    RegisterNet();
    RegisterPlatform();
    RegisterDrawing();
}
