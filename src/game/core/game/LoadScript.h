#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"

/// The steps of the data load, in order.
ENUM(LoadScriptID, Globals, TomeTips, PrimeTilesets, Currencies, LootTables, MatchRecipes,
     MatchObjectDefinitions, ProjectileDefinitions, MonsterDefinitions, EnemyDefinitions,
     EnemyScenarioDefinitions, SavedGame, LevelData, BuildMenu_ItemDefinitions, ShopMenu_ItemDefinitions,
     Goals, Shouts, EggNestChestMap, RetentionChests, MatchRecipeCleanup, TimedShopMenu_ItemDefinitions,
     SleepingTimeData, CinematicsData, EggBankItemDropData, LoadInnerMetrics, Billing, LoadPlayerData,
     LoadSettings, LoadAllOwnedMonsters, LoadTutorial, LoadObjectDefState, LoadAudioManager, LoadEggBank,
     LoadPurchaseHistory, LoadWorldMap, Events, LoadBreeds, SaveEssentials)

/// Everything that is read before the first level opens: first the tables, then the player's saves. Each
/// folder registers what it reads, and when; several at one place run in the order of registration.
struct LoadScript {
    static void Read(LoadScriptID place, void (*read)());
    static void Read(LoadScriptID place, Task<> (*read)());
    /// Passes the contents of a save to the game, after everything that is read at this place. Runs again
    /// whenever another save replaces it.
    static void Restore(LoadScriptID place, void (*restore)());

    /// Runs through all places, once per process. A failure is reported, and skips the rest of its place.
    /// Ends early if play can't begin.
    static Task<> Run();
    static void RestoreAll();
    /// 0 to 1.
    static float GetTotalLoadProgress();
    /// Shows a text beside the progress.
    static void AppendText(std::string_view text);
    static Event<LoadScriptID>& PlaceDone();
};
