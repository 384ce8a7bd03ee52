#include "core/Register.h"

#include "assets/SpriteAtlasResolver.h"
#include "core/objects/Component_SurvivesBetweenScenes.h"
#include "core/start/InitializeServices.h"

void RegisterCore() {
    RegisterComponent<InitializeServices>();
    RegisterComponent<SpriteAtlasResolver>();
    RegisterComponent<Component_SurvivesBetweenScenes>();
}
