#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"

/// The places of the data load, in their order.
ENUM(LoadScriptID, Globals, TomeTips, PrimeTilesets, Currencies, LootTables, MatchRecipes,
     MatchObjectDefinitions, ProjectileDefinitions, MonsterDefinitions, EnemyDefinitions,
     EnemyScenarioDefinitions, SavedGame, LevelData, BuildMenu_ItemDefinitions, ShopMenu_ItemDefinitions,
     Goals, Shouts, EggNestChestMap, RetentionChests, MatchRecipeCleanup, TimedShopMenu_ItemDefinitions,
     SleepingTimeData, CinematicsData, EggBankItemDropData, LoadInnerMetrics, Billing, LoadPlayerData,
     LoadSettings, LoadAllOwnedMonsters, LoadTutorial, LoadObjectDefState, LoadAudioManager, LoadEggBank,
     LoadPurchaseHistory, LoadWorldMap, Events, LoadBreeds, SaveEssentials)

/// All that is read before the first level opens: first the tables, then the player's saves. Each folder
/// registers what it reads at its place; several at one place run in the order of their registration.
struct LoadScript {
    static void Read(LoadScriptID place, void (*read)());
    static void Read(LoadScriptID place, Task<> (*read)());
    /// Gives the game what a save holds, after all that is read at this place. It runs again whenever another
    /// save has come in its place.
    static void Restore(LoadScriptID place, void (*restore)());

    /// Goes through all places, once a process. What fails is reported, and the rest of its place is left
    /// out. It ends early when play can't begin.
    static Task<> Run();
    static void RestoreAll();
    /// 0 to 1.
    static float GetTotalLoadProgress();
    /// Shows a text beside that.
    static void AppendText(std::string_view text);
    static Event<LoadScriptID>& PlaceDone();
};
