#pragma once
#include "engine/core/Enum.h"

/// What kinds of things a definition belongs to; tables name them.
ENUM(CategoryID, NONE, ANY, Test, AlreadyHasWinParticles, Bushes, Coins, CoinStorage, Chest_Red, Chest_Nature,
     Chest_Crystal, Chest_Purple, Chest_SuperNest, Chest_MegaNest, Chest_ValueTest, Clouds, DeadPlants,
     DeadTrees, DemonGates, Dragons, DragonPortals, DragonTrees, Ducks, Eggs, EggBankDropPremium,
     EggBankDropRare, EggChests, Fruit, FruitTrees, FloatingLifeOrbs, Grass, HealingStatues,
     HideLootInfoButtonInBuyConf, LifeFlowers, LifeFlowerSeeds, LifeParticles, LifeTrees, LifelessRocks,
     LifeOrbs, LivingStones, Lvl1Dragons, Lvl2Dragons, Lvl3Dragons, Lvl4Dragons, Lvl7Dragons, Lvl8Dragons,
     Lvl9Dragons, Lvl10Dragons, LootOrbs, MonsterHouse, MonsterIdol, Mountains, Mushrooms, MushroomCaps,
     MysteryEggs, Nests, NestVaults, NormalFallenStars, NotInEvents, PetrifiedZomblins, PrismFlowers, Riches,
     Seeds, StarterBundle_1, StoneBricks, StoneStorage, TapOnDeadDrop, TimedChests, Totems, TreasureChests,
     MoonChests, GoldChests, DangerousChests, OccultChests, SpectralChests, Wonders, Wood, Zomblins,
     ZomblinCaves, ZomblinSpawner, AlarmBonuses, ForgottenFlowers, AncientObjects, DropTest, Merge_LockedT1_A,
     Merge_LockedT1_B, Merge_LockedT1_C, Merge_LockedT1_D, Merge_LockedT2_A, Merge_LockedT2_B,
     Merge_LockedT2_C, Merge_LockedT2_D, Merge_LockedT3_A, Merge_LockedT3_B, Merge_LockedT3_C,
     Merge_LockedT3_D, Merge_LockedT4_A, Merge_LockedT4_B, Merge_LockedT4_C, Merge_LockedT4_D, Beach_Item_9,
     Work, FiveStone, Storable, CannotLock)
