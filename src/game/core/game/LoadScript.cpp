#include "core/game/LoadScript.h"

#include <fmt/format.h>

#include <map>
#include <vector>

#include "core/app/DEBUG.h"
#include "core/game/Game.h"
#include "core/start/GameLoader.h"
#include "core/start/ZoStartupLogging.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "foundation/logging/LoggerManager.h"
#include "save/support/Logger.h"

namespace {
struct Step {
    LoadScriptID place;
    float weight;  // its share of the bar
    bool waits;    // lets a frame pass before the next one
    const char* failure;
};
using P = LoadScriptID;
constexpr Step k_steps[] = {
    {P::Globals, 1, true, "Globals_error"},
    {P::TomeTips, 0, true, "load_TomeTips_error"},
    {P::PrimeTilesets, 1, true, "load_PrimeTilesets_error"},
    {P::Currencies, 1, true, "load_Currencies_error"},
    {P::LootTables, 2, true, "load_LootTables_error"},
    {P::MatchRecipes, 2, true, "load_MatchRecipes_error"},
    {P::MatchObjectDefinitions, 6, true, "load_MatchObjectDefinitions_error"},
    {P::ProjectileDefinitions, 2, false, "load_ProjectileDefinitions_error"},
    {P::MonsterDefinitions, 4, false, "load_MonsterDefinitions_error"},
    {P::EnemyDefinitions, 1, false, "load_EnemyDefinitions_error"},
    {P::EnemyScenarioDefinitions, 1, true, "load_EnemyScenarioDefinitions_error"},
    {P::SavedGame, 0, false, "load12error"},
    {P::LevelData, 3, true, "load_LevelData_error"},
    {P::BuildMenu_ItemDefinitions, 1, false, "load_BuildMenu_ItemDefinitions_error"},
    {P::ShopMenu_ItemDefinitions, 1, false, "load_ShopMenu_ItemDefinitions_error"},
    {P::Goals, 3, false, "load_Goals_error"},
    {P::Shouts, 1, false, "load_Shouts_error"},
    {P::EggNestChestMap, 0.5f, false, "load_EggNestChestMap_error"},
    {P::RetentionChests, 1, true, "load_RetentionChests_error"},
    {P::MatchRecipeCleanup, 1, false, "load_MatchRecipeCleanup_error"},
    {P::TimedShopMenu_ItemDefinitions, 1, false, "load_TimedShopMenu_ItemDefinitions_error"},
    {P::SleepingTimeData, 0.2f, false, "load_SleepingTimeData_error"},
    {P::CinematicsData, 0.2f, false, "load_CinematicsData_error"},
    {P::EggBankItemDropData, 0.2f, false, "load_EggBankItemDropData_error"},
    {P::LoadInnerMetrics, 0.2f, false, "load_Billing_error"},
    {P::Billing, 1, true, "load_Billing_error"},
    {P::LoadPlayerData, 1, true, "load_Script26_error"},
    {P::LoadSettings, 0.2f, true, "load_Script27_error"},
    {P::LoadAllOwnedMonsters, 1, true, "load_Script28_error"},
    {P::LoadTutorial, 0.5f, true, "load_Script29_error"},
    {P::LoadObjectDefState, 2, true, "load_Script30_error"},
    {P::LoadAudioManager, 0.2f, true, "load_Script32_error"},
    {P::LoadEggBank, 0.2f, true, "load_Script33_error"},
    {P::LoadPurchaseHistory, 0.2f, true, "load_Script34_error"},
    {P::LoadWorldMap, 0.2f, true, "load_Script35_error"},
    {P::Events, 1, true, "load_Script36_error"},
    {P::LoadBreeds, 0.2f, true, "load_Script37_error"},
    {P::SaveEssentials, 0, true, "load_SaveEssentials_error"},
};
constexpr float k_totalWeight = 47;  // the last tenth of the bar is for the first scene

struct Reader {
    void (*run)() = nullptr;
    Task<> (*runForAWhile)() = nullptr;
};
struct Place {
    std::vector<Reader> readers;
    std::vector<void (*)()> restorers;
};
Place& At(LoadScriptID place) {
    static auto* places = new std::map<LoadScriptID, Place>;
    return (*places)[place];
}

struct Progress {
    float done = 1;  // so that the bar moves from the start
    Event<LoadScriptID> placeDone;
};

void Report(const Step& step) {
    Static<Progress>().done += step.weight;
    float total = LoadScript::GetTotalLoadProgress();
    LogInfo(fmt::format("加载:{},{}%", EnumText(step.place), int(total * 100)));
    if (GameLoader::Exists()) GameLoader::Instance()->SetLoadProgressTo(total);
    Static<Progress>().placeDone.CallEach("the progress of the data load", step.place);
}
}  // namespace

void LoadScript::Read(LoadScriptID place, void (*read)()) {
    At(place).readers.push_back({.run = read});
}
void LoadScript::Read(LoadScriptID place, Task<> (*read)()) {
    At(place).readers.push_back({.runForAWhile = read});
}
void LoadScript::Restore(LoadScriptID place, void (*restore)()) {
    At(place).restorers.push_back(restore);
}

namespace {
/// Call it inside the catch block.
void ReportFailure(const Step& step) {
    if (step.place == P::Billing) LogError("load iap failed");
    ZoStartupLogging::Log(std::string(step.failure) + ": " + CurrentErrorText());
    CrashReports::Exception(std::current_exception(), step.failure);
    Logger::UploadException(step.failure, CurrentErrorText(), false);
    // Everything else can be missing for a while. But without the player's record, a new player
    // would replace the old one.
    if (step.place == P::LoadPlayerData) Game::EndPlay(step.failure, CurrentErrorText());
}
}  // namespace

Task<> LoadScript::Run() {
    CrashReports::Log("Load game data - Start");
    for (const Step& step : k_steps) {
        LoggerManager::GetLogger<LoadScript>().Debug(
            fmt::format("initialize script {}", &step - k_steps + 1));
        bool isRead = false;
        if (GameLoader::Exists()) GameLoader::Instance()->TryShowDebugLoadText(EnumText(step.place));
        try {
            for (const Reader& reader : At(step.place).readers)
                if (reader.run)
                    reader.run();
                else
                    co_await reader.runForAWhile();
            for (auto restore : At(step.place).restorers) restore();
            isRead = true;
        } catch (...) {
            if (Build::IsDevelopment() && DEBUG::S().AllowCrashIntoDataLoading) throw;
            ReportFailure(step);
        }
        if (Game::S().GameState == GameStateID::Error) co_return;  // the player has been told
        if (!isRead) continue;
        Report(step);
        if (step.waits) co_await NextFrame();
    }
}

void LoadScript::RestoreAll() {
    for (const Step& step : k_steps) {
        try {
            for (auto restore : At(step.place).restorers) restore();
        } catch (...) {
            ReportFailure(step);
        }
    }
}

float LoadScript::GetTotalLoadProgress() {
    return Static<Progress>().done / k_totalWeight;
}
void LoadScript::AppendText(std::string_view text) {
    if (GameLoader::Exists()) GameLoader::Instance()->SetLoadProgressTo(GetTotalLoadProgress(), text);
}
Event<LoadScriptID>& LoadScript::PlaceDone() {
    return Static<Progress>().placeDone;
}
