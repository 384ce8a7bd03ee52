#include "core/Register.h"

#include "assets/SpriteAtlasResolver.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/game/TableValues.h"
#include "core/objects/Component_SurvivesBetweenScenes.h"
#include "core/objects/DetectDestroy.h"
#include "core/objects/Globals.h"
#include "core/objects/LateUpdateDirtyController.h"
#include "core/start/AppLoader.h"
#include "core/start/InitializeServices.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/PlayerRecord.h"
#include "save/records/SettingsRecord.h"

void RegisterCore() {
    RegisterComponent<AppLoader>();
    RegisterComponent<InitializeServices>();
    RegisterComponent<Game>();
    RegisterComponent<SpriteAtlasResolver>();
    RegisterComponent<Component_SurvivesBetweenScenes>();
    RegisterComponent<DetectDestroy>();
    RegisterComponent<Globals>();
    RegisterComponent<LateUpdateDirtyController>();
    SaveFileKind::Register<SaveData_PlayerData>("_playerData");
    SaveFileKind::Register<SaveData_Settings>("_Settings");
    LoadScript::Read(LoadScriptID::Globals, &TableValues::Load);
}
