#include "devtools/PerfTest_LoadScene.h"

#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/templates/SceneLoader.h"
#include "engine/templates/Template.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"

namespace {
constexpr const char* k_map = "Scene_WorldMap";

std::string ShortName(const std::string& scene) {
    return Replaced(scene, "perftest_", "");
}
}  // namespace

void PerfTest_LoadScene::Describe(Fields<PerfTest_LoadScene>& fields) {
    using T = PerfTest_LoadScene;
    fields.Require<&T::_sceneList>();
    fields.Add<&T::_textStopwatchLabel>().Add<&T::_textStopwatch>().Add<&T::_textButton>();
    fields.Handler<&T::GoToNextScene>();
}

void PerfTest_LoadScene::Switch(bool on) {
    if (on == Exists()) return;
    if (!on) return Destroy(Instance()->GetNode());
    FindTemplate("PerfTest_LoadScene")->Create()->KeepAcrossScenes();
}

void PerfTest_LoadScene::Start() {
    SetText(_textStopwatchLabel, "");
    SetText(_textStopwatch, "");
    ShowNext();
}
void PerfTest_LoadScene::ShowNext() {
    SetText(_textButton, ShortName(NameAt(_sceneIndex + 1)));
}
const std::string& PerfTest_LoadScene::NameAt(int index) const {
    return _sceneList.at(size_t(index) % _sceneList.size());
}

void PerfTest_LoadScene::Update() {
    if (_didLoadNextScene && IsThere()) {
        _didLoadNextScene = false;
        std::string time = ToText(int((Time::Reading() - _stopwatch) * 1000));
        LogInfo("  >> scene load time: " + time);
        SetText(_textStopwatchLabel, Format("Time to load {0}:", ShortName(NameAt(_sceneIndex))));
        SetText(_textStopwatch, Format("{0} ms", time));
        ShowNext();
    }
    if (std::exchange(_goToNextScene, false) || Input::WentDown("NextScene")) LoadNext();
}

void PerfTest_LoadScene::LoadNext() {
    if (!Game::IsLoaded() || Game::S().IsChangingScenes) return;
    _sceneIndex = (_sceneIndex + 1) % int(_sceneList.size());
    const std::string& name = NameAt(_sceneIndex);
    LogInfo("Loading scene: " + name);
    _stopwatch = Time::Reading();
    name == k_map ? Game::Request_LoadWorldMap() : Game::LoadLevel(name);
    _didLoadNextScene = true;
}
bool PerfTest_LoadScene::IsThere() const {
    if (Game::S().IsChangingScenes) return false;
    const Shared<Level>& level = Game::S().CurrentLevel;
    const std::string& name = NameAt(_sceneIndex);
    return name == k_map ? Game::InWorld() : level && level->ID == name && Game::InLevelOrHome();
}
