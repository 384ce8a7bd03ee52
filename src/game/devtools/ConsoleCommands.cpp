#include "devtools/ConsoleCommands.h"

#include "core/app/DEBUG.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "devtools/ScreenshotSetCapture.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/templates/Template.h"
#include "foundation/ITimerService.h"
#include "fx/motion/Tween.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "loot/DailyChests.h"
#include "loot/VictoryChestManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "platform/Component_NGUI_ModalRateApp.h"
#include "popups/GuiManager.h"
#include "popups/PopupManager.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "worldmap/tips/TomeTip.h"

// ---- The wallet and the stars ----

namespace {
void SetAmount(CurrencyID currency, int amount) {
    Currencies::MakeSureCapIsAtLeast(currency, amount);
    Currencies::SetCurrencyAmount(currency, amount);
}
}  // namespace

void ConsoleCommands::SetPremium(int amount) {
    SetAmount(CurrencyID::Premium, amount);
}
void ConsoleCommands::SetStone(int amount) {
    SetAmount(CurrencyID::Stone, amount);
}
void ConsoleCommands::SetCoins(int amount) {
    SetAmount(CurrencyID::Emblems, amount);
}
void ConsoleCommands::SetEnergy(int amount) {
    SetAmount(CurrencyID::Energy, amount);
}
void ConsoleCommands::SetCapCoins(int amount) {
    Currencies::DEBUG_CheatCapTo(CurrencyID::Emblems, amount);
}
void ConsoleCommands::SetCapStone(int amount) {
    Currencies::DEBUG_CheatCapTo(CurrencyID::Stone, amount);
}
void ConsoleCommands::SetEnergySecsLeft(int seconds) {
    Currencies::S().s_nextEnergyTime.emplace(seconds);
}
void ConsoleCommands::SetLifeSecsLeft(int) {
    LogError("'Life' currency is deprecated!");
}
void ConsoleCommands::SetStars(int count) {
    LevelDataManager::S().TotalLevelStarsEarned = count;
    Currencies::UpdateShopPips();
}

// ---- Saves and timers ----

void ConsoleCommands::DeleteAllSaves() {
    SaveLoad::DELETE_ALL_SAVES();
}
void ConsoleCommands::ClearHome() {
    ZoSaveLoad::ForceDeleteCorruptedFile(Globals::k_homeLevelID);
    if (Game::InHomeCampArea()) Game::ReloadFromSave();  // its next save would bring it back
}
void ConsoleCommands::ClearHomeStatus() {
    ZoSaveLoad::ClearGameDataAsync(ZoSaveLoad::HOME_STATS);
}
void ConsoleCommands::ClearPlayerStatus() {
    ZoSaveLoad::ClearGameDataAsync(ZoSaveLoad::PLAYER);
}
void ConsoleCommands::ClearMonster() {
    ZoSaveLoad::ForceDeleteCorruptedFile(ZoSaveLoad::MONSTERS);
    Game::ReloadFromSave();
}

void ConsoleCommands::DumpTimerData() {
    std::string text = ZoServices::GetDB().GetString(FCConsts::PERSISTENCY_KEY__TIMER_MANAGER_DATA);
    LogInfo(text.empty() ? "DumpTimerData: NULL" : "DumpTimerData:\n" + text);
}
void ConsoleCommands::RemoveTimersFromDisk() {
    ITimerService& timers = ZoServices::GetTimerService();
    const List<std::string> ids = timers.GetTimerIDList();
    for (const std::string& id : ids) timers.RemoveTimer(id);
}

void ConsoleCommands::SpawnNextDailyChest() {
    ZoDailyChestsManager::FastForwardToNextChest();
}
void ConsoleCommands::DeleteSavedVictoryChests() {
    VictoryChestManager::DeleteChestsInventory();
}
void ConsoleCommands::ResetTutorial() {
    TomeTip::ResetAllProgress();
    if (Game::IsLoaded()) ZoSaveLoad::ClearGameDataAsync(ZoSaveLoad::TUTORIAL);
}

// ---- Switches and the screen ----

void ConsoleCommands::ToggleMatching() {
    DEBUG::S().DisableMatching ^= true;
}
void ConsoleCommands::WorldMapFreePan() {
    DEBUG::S().CameraBoundsUnlocked ^= true;
}
void ConsoleCommands::ToggleChallengesTestMode() {
    S().TEST_CHALLENGES_MODE_ENABLED ^= true;
}
void ConsoleCommands::ToggleAlwaysProgressionDupe() {
    S().TEST_ALWAYS_PROGRESSION_DUPE ^= true;
}
void ConsoleCommands::SimulateAndroidBackButtonPress() {
    S().TEST_SimulateAndroidBackButtonPress = true;
}
bool ConsoleCommands::IsBackPressSimulated() {
    struct Press {
        int frame = 0;
    };
    int& frame = Static<Press>().frame;
    // Some code may already have checked in this frame, so use the next one.
    if (std::exchange(S().TEST_SimulateAndroidBackButtonPress, false)) frame = Time::FrameNumber() + 1;
    return frame == Time::FrameNumber();
}

void ConsoleCommands::ToggleUI() {
    GuiManager::ToggleUI();
}
void ConsoleCommands::CaptureScreenshots() {
    if (!ScreenshotSetCapture::Exists()) FindTemplate("ScreenshotSetCapture")->Create();
}

void ConsoleCommands::ToggleLevelUnlocks() {
    DEBUG::S().UnlockAllLevels ^= true;
    UpdateWorldLocations();
}
void ConsoleCommands::ShowTutorial(const std::string& tip) {
    bool before = std::exchange(DEBUG::S().Tips_AllowRepeats, true);
    TomeTip::ShowDialog(tip);
    DEBUG::S().Tips_AllowRepeats = before;
}

void ConsoleCommands::TryShowRatingDialog() {
    Component_NGUI_ModalRateApp::ShowPopup();
}

void ConsoleCommands::ToggleCameraDebug() {
    DEBUG& debug = DEBUG::S();
    debug.CameraDebugCoordsEnabled ^= true;
    debug.CameraDebugStateEnabled = debug.CameraDebugCoordsEnabled;
}
void ConsoleCommands::ShakeCamera(float amount, float seconds) {
    Tween::ShakeCamera(amount, seconds);
}
void ConsoleCommands::TimeScale(float factor) {
    Time::SetScale(factor);
}

void ConsoleCommands::Update() {
    if (Input::WentDown("ToggleUI")) return ToggleUI();
    if (Build::IsDevelopment() && Input::WentDown("CaptureScreenshots")) return CaptureScreenshots();
    if (PopupManager::First()) return;  // the key belongs to its text; refusals don't pile up
    Ref<DrawnObject> selected = MasterObjectMover::Instance().ActiveObject();
    if (selected && Input::IsHeld("Delete")) selected->TrySell(true, true);
}
