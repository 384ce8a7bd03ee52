#include "core/Register.h"

#include "assets/SpriteAtlasResolver.h"
#include "core/app/Deployment.h"
#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/GameData.h"
#include "core/game/LoadScript.h"
#include "core/game/TableValues.h"
#include "core/objects/Component_SurvivesBetweenScenes.h"
#include "core/objects/DetectDestroy.h"
#include "core/objects/GameObjectContainer.h"
#include "core/objects/Globals.h"
#include "core/objects/LateUpdateDirtyController.h"
#include "core/objects/TimescaleOverride.h"
#include "core/start/AppLoader.h"
#include "core/start/GameLoader.h"
#include "core/start/InitializeServices.h"
#include "core/start/SceneSheet.h"
#include "core/start/ZoStartupLogging.h"
#include "data/ContentForms.h"
#include "engine/core/Frame.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Resources.h"
#include "engine/templates/SceneLoader.h"
#include "save/support/Logger.h"

void RegisterPlayersRecords();  // SavedParts.cpp
void AnswerPlayCalls();         // PlayCalls.cpp

namespace {
void ShowIcon() {
    if (!Screen::HasWindow()) return;
    auto file = Resources::Load("desktop/game_icon", Resources::k_picture);
    if (auto icon = file ? Image::Decode(*file) : std::nullopt) Screen::SetIcon(*icon);
}
}  // namespace

void RegisterCore() {
    AnswerPlayCalls();
    RegisterComponent<AppLoader>();
    RegisterComponent<InitializeServices>();
    RegisterComponent<Game>();
    AddToFrame(FrameStep::Clock, Game::WatchClock);
    RegisterComponent<GameLoader>();
    RegisterComponent<ZoStartupLoggingUI>();
    RegisterComponent<SceneSheet>();
    RegisterComponent<SpriteAtlasResolver>();
    RegisterComponent<Component_SurvivesBetweenScenes>();
    RegisterComponent<DetectDestroy>();
    RegisterComponent<GameObjectContainer>();
    RegisterComponent<TimescaleOverride>();
    RegisterComponent<Globals>();
    RegisterComponent<LateUpdateDirtyController>();
    LoadScript::Read(LoadScriptID::Globals, &TableValues::Load);
    LoadScript::Read(LoadScriptID::SavedGame, &GameData::LoadSaves);
    LoadScript::Read(LoadScriptID::SaveEssentials, &GameData::SaveEssentials);
    RegisterSettings<Deployment>("Deployment");
    RegisterSettings<GlobalDefine>("GlobalDefine");
    RegisterPlayersRecords();
    Scenes::BeforeFirst(ShowIcon);
    Scenes::BeforeFirst(
        [] { Scenes::ActiveChanged().Add(+[](std::string name) { Logger::LogBread("scene: " + name); }); });
}
