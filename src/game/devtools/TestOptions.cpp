// Measurements and experiments for developers, and the switches of `DEBUG`.
#include "board/camera/CameraManager.h"
#include "core/app/DEBUG.h"
#include "core/app/SROptions.h"
#include "core/app/ZoUtils.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "core/start/AppLoader.h"
#include "data/FCConsts.h"
#include "devtools/ConsoleCommands.h"
#include "devtools/LowFramerateSimulator.h"
#include "devtools/PerfTest_LoadScene.h"
#include "devtools/RandomPointInRotatedRect.h"
#include "devtools/Readout.h"
#include "devtools/Register.h"
#include "devtools/SelfTests.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/platform/DeveloperPanel.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "save/support/Logger.h"

namespace {
struct Options {
    int AutoSaveTime = 0;
    // For the next rectangle that shows random points.
    float sizeX = 4, sizeY = 2, rotationAngle = 0, IntervalTime = 1;
    Ref<RandomPointInRotatedRect> shown;

    static Options& S() { return Static<Options>(); }
};

/// Around the middle of the screen, which it follows.
void ShowRandomPoints(bool on) {
    Ref<RandomPointInRotatedRect>& shown = Options::S().shown;
    if (on == bool(shown)) return;
    if (!on) return Destroy(shown->GetNode());
    if (!Game::InLevelOrHome() || !CameraManager::Instance()) return;
    Ref<Node> node = Node::Create("RandomPointInRotatedRect");
    node->SetParent(CameraManager::Instance()->GetNode());
    node->SetLocalPosition({});
    shown = node->AddComponent<RandomPointInRotatedRect>();
    shown->size = {Options::S().sizeX, Options::S().sizeY};
    shown->rotationAngle = Options::S().rotationAngle;
    shown->IntervalTime = Options::S().IntervalTime;
    shown->Execute = shown->CreateOrbs = true;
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
}  // namespace

void AddTestOptions() {
    using O = Options;
    using D = DEBUG;
    using L = LowFramerateSimulator;
    DeveloperPanel::Add(
        "开发测试",
        {{"AutoSaveTime", "自动存档频率", Field<&O::AutoSaveTime>},
         {"SetAutoSaveTime", "设置自动存档频率", &SetAutoSaveTime},
         {"TestAutoSaveLevel", "3s后触发地图自动存档", [] { return AutoSaveSoon(); }},
         {"UploadLoadSaveFile", "上传启动存档/强制", [] { return Logger::AutoUploadUserDate(true); }},
         {"TestUploadErrorLog", "测试上传带存档的错误日志",
          [] { Logger::UploadException("TestUploadErrorLog", "UploadErrorLog[Dev]", true); }}});
    DeveloperPanel::Add(
        "测试", {{"ZoSyncObject_TestBehaviour", "存档树自检",
                  [] { ToastMgr::Toast(RunSelfTests() ? "自检通过" : "自检失败,请查看日志"); }},
                 {"PerfTest_LoadScene", "显示场景加载计时", [] { return PerfTest_LoadScene::Exists(); },
                  [](bool on) { PerfTest_LoadScene::Switch(on); }},
                 {"GoToNextScene", "加载下一个场景并计时",
                  [] {
                      PerfTest_LoadScene::Switch(true);
                      PerfTest_LoadScene::Instance()->GoToNextScene();
                  }},
                 {"LoadDebug", "账号调试界面", &AppLoader::LoadDebug},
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
    DeveloperPanel::Add("随机点", {{"Execute", "生成", [] { return bool(O::S().shown); },
                                    [](bool on) { ShowRandomPoints(on); }},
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
