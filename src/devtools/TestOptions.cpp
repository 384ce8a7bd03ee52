// What developers measure and try, and the switches of `DEBUG`.
#include "board/camera/CameraManager.h"
#include "core/app/ZoUtils.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "devtools/ConsoleCommands.h"
#include "devtools/DEBUG.h"
#include "devtools/LowFramerateSimulator.h"
#include "devtools/Readout.h"
#include "devtools/Register.h"
#include "devtools/SROptions.h"
#include "devtools/SelfTests.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Format.h"
#include "features/orbmachine/OrbMachineAreaMgr.h"
#include "level/Level.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "save/support/Logger.h"
#include "ui/ToastMgr.h"

namespace {
struct Options {
    int AutoSaveTime = 0;
    int _sceneIndex = -1;  // of the place that was opened last
    // Of bubbles that show where random points of a turned rectangle lie.
    float sizeX = 4, sizeY = 2, rotationAngle = 0, IntervalTime = 1;
    bool Execute = false;

    static Options& S() { return Static<Options>(); }
};

/// Opens one place after the other and tells how long each takes.
Task<> GoToNextScene() {
    constexpr const char* k_places[] = {"Level_Home", "Scene_WorldMap", "Level_Start_2"};
    if (!Game::IsLoaded() || Game::S().IsChangingScenes) co_return;
    int& index = Options::S()._sceneIndex;
    index = (index + 1) % int(std::size(k_places));
    const std::string name = k_places[index];
    bool isMap = name == "Scene_WorldMap";
    LogInfo("Loading scene: " + name);
    double start = Time::Reading(), asked = Time::FrameClock();
    isMap ? Game::Request_LoadWorldMap() : Game::LoadLevel(name);
    auto isThere = [=] {
        const Shared<Level>& level = Game::S().CurrentLevel;
        return !Game::S().IsChangingScenes &&
               (isMap ? Game::InWorld() : level && level->ID == name && Game::InLevelOrHome());
    };
    constexpr double k_patience = 60;
    while (!isThere()) {
        if (Time::FrameClock() - asked > k_patience) co_return;  // the player went elsewhere
        co_await NextFrame();
    }
    std::string time = ToText(int((Time::Reading() - start) * 1000));
    LogInfo("  >> scene load time: " + time);
    ToastMgr::Toast(Format("Time to load {0}: {1} ms", name, time));
}

Task<> ShowRandomPoints() {
    const Options& o = Options::S();
    while (o.Execute && Game::InLevelOrHome() && CameraManager::Instance()) {
        Vector3 center{CameraManager::Instance()->Position2D(), 0};
        Vector2 place = OrbMachineAreaMgr::GetRandomPosition(center, {o.sizeX, o.sizeY}, o.rotationAngle);
        if (Ref<DrawnObject> orb = LootOrb::Create("Flower_1", CreateReason::DebugTools))
            orb->SetRootPosition(place);
        co_await Delay(o.IntervalTime);
    }
    Options::S().Execute = false;
}

void SetAutoSaveTime() {
    int seconds = Options::S().AutoSaveTime;
    if (!Game::IsLoaded()) return;
    if (seconds > 0)
        ZoServices::GetDB().SetInt(FCConsts::AUTO_SAVE_INTERVAL_FIELD, seconds);
    else
        ZoServices::GetDB().Remove(FCConsts::AUTO_SAVE_INTERVAL_FIELD);  // 0 would save in every frame
}
Task<> AutoSaveSoon() {
    co_await DelayUnscaled(3);
    if (Game::IsLoaded()) ZoSaveLoad::AutoSaveLevel();
}
Task<> SendStartCopy() {
    std::optional<std::string> answer = co_await Logger::UploadSaveDataBin("fc_auto_save");
    ToastMgr::Toast(answer.value_or("没有值得上传的存档"));
}
}  // namespace

void AddTestOptions() {
    using O = Options;
    using D = DEBUG;
    using L = LowFramerateSimulator;
    DeveloperPanel::Add(
        "开发测试", {{"AutoSaveTime", "自动存档频率", Field<&O::AutoSaveTime>},
                     {"SetAutoSaveTime", "设置自动存档频率", &SetAutoSaveTime},
                     {"TestAutoSaveLevel", "3s后触发地图自动存档", [] { return AutoSaveSoon(); }},
                     {"UploadLoadSaveFile", "上传启动存档/强制", [] { return SendStartCopy(); }},
                     {"TestUploadErrorLog", "测试上传带存档的错误日志",
                      [] { Logger::UploadException("TestUploadErrorLog", "UploadErrorLog[Dev]", true); }}});
    DeveloperPanel::Add(
        "测试", {{"ZoSyncObject_TestBehaviour", "存档树自检",
                  [] { ToastMgr::Toast(RunSelfTests() ? "自检通过" : "自检失败,请查看日志"); }},
                 {"GoToNextScene", "加载下一个场景并计时", [] { return GoToNextScene(); }},
                 {"CaptureScreenshots", "无界面截图", [] { SROptions::Commands().CaptureScreenshots(); }}});
    DeveloperPanel::Add(
        "帧率",
        {{"FPSCounterMB", "显示帧率", [] { return Static<ReadoutOptions>().showsFrameRate; },
          [](bool on) {
              if (on) ZoUtils::CreateFPSCounter();
              Static<ReadoutOptions>().showsFrameRate = on;
          }},
         {"LowFramerateSimulator", "模拟低帧率", [] { return L::IsOn(); }, [](bool on) { L::Switch(on); }},
         DeveloperOption("m_targetFPS", "模拟帧率", Field<&L::Options::m_targetFPS>).NumberRange(1, 60),
         {"m_lagSpikeEveryNSeconds", "卡顿间隔(s)", Field<&L::Options::m_lagSpikeEveryNSeconds>}});
    DeveloperPanel::Add("随机点", {{"Execute", "生成", [] { return O::S().Execute; },
                                    [](bool on) {
                                        if (std::exchange(O::S().Execute, on) != on && on)
                                            ShowRandomPoints().Forget();
                                    }},
                                   {"sizeX", "宽", Field<&O::sizeX>},
                                   {"sizeY", "高", Field<&O::sizeY>},
                                   {"rotationAngle", "角度", Field<&O::rotationAngle>},
                                   DeveloperOption("IntervalTime", "间隔(s)", Field<&O::IntervalTime>)
                                       .NumberRange(0.1, 60)
                                       .Increment(0.1)});

#define SWITCH(Name) {#Name, #Name, Field<&D::Name>}
    DeveloperPanel::Add("DEBUG", {SWITCH(PrintDebugLogMessages),
                                  SWITCH(PrintInput),
                                  SWITCH(PrintMouseCoords),
                                  SWITCH(CheckErrors_ThisIsASlowOperation),
                                  SWITCH(LogRecipes),
                                  SWITCH(PrintClickedObjects),
                                  SWITCH(PrintLootTables),
                                  SWITCH(PrintNoMatchRecipeWarning),
                                  SWITCH(PrintHarvestableCount),
                                  SWITCH(CheckForMissingOrDupedKeys),
                                  SWITCH(PrintObjectDestruction),
                                  SWITCH(PrintMatchChains),
                                  SWITCH(PrintObjectCreationTimes),
                                  SWITCH(PrintCurrencyCapUpdates),
                                  SWITCH(PrintSaveLoadMessages),
                                  SWITCH(PrintSharedDeadMaterialCounts),
                                  SWITCH(ForceAllMonstersToRelax),
                                  SWITCH(ForceAllMonstersToSleep),
                                  SWITCH(Cheat_AllAutonomyOn),
                                  SWITCH(EnemiesOff),
                                  SWITCH(Tips_AllowRepeats),
                                  SWITCH(UnlockAllLevels),
                                  SWITCH(AllowCrashIntoDataLoading),
                                  SWITCH(CameraBoundsUnlocked),
                                  SWITCH(CameraDebugCoordsEnabled),
                                  SWITCH(CameraDebugStateEnabled),
                                  SWITCH(DisableMatching),
                                  SWITCH(PrintGoalsOnLoad),
                                  {"TEST_CHALLENGES_MODE_ENABLED", "TEST_CHALLENGES_MODE_ENABLED",
                                   Field<&ConsoleCommands::Switches::TEST_CHALLENGES_MODE_ENABLED>},
                                  {"TEST_ALWAYS_PROGRESSION_DUPE", "TEST_ALWAYS_PROGRESSION_DUPE",
                                   Field<&ConsoleCommands::Switches::TEST_ALWAYS_PROGRESSION_DUPE>}});
#undef SWITCH
}
