#pragma once
#include "engine/core/Enum.h"

/// What an object on the board is doing.
ENUM(MatchStateID, Idle, BeingCarried, SwoopingToCell, SwoopingToOffGridLocation, PostSwoopStillSelected,
     ReservedForMatch, ReservedForMatchRecheck, ReservedByEnemy, Matching, FlyingToUI, Dying, Death, Icon,
     Keyhole, DrawOnly, Farming, Frozen)

/// Why an object leaves the board.
ENUM(DeathReasonID, None, LifeTimedOut, HarvestedAway, MasterMatched, SlaveMatched, ReachedTarget, Tapped,
     Replaced, SoldOrTrashed, PurposeFulfilled, UnSummoned, CheatUsed, Sold, NoHPLeft, Error, Debug, ToBubble,
     ToHouse, ToStorage, UnlockFunction)

/// Why an object was made. Up to `DailyReward`, the player gained something.
ENUM(CreateReason, Default, Merge, MergeChance, MergeOverflow, FromOrb, Harvest, DeathLootTable, LootsDrop,
     BuyFromShop, BuyFromDragonBook, BuyGiftOffer, WindCreate, TapItemDrop, TapItemDropMultiple,
     TapItemDropUseOrb, TapBonusLoot, JeweledEggTapped, FromGoal, BringHomeMenu, TimeChest,
     EventCurrencyReward, EventFinalReward, EventGacha, CreateLevelLootOrb, QuestShip, BuyTimeLimitOffer, IAP,
     IAP_MonthCard, ServerReward, DailyReward, FromSave, InMetaCell, Fog, FogGoal, Silhoutte,
     Key_Cloud_Dungeon, Particle, ForNGUI, IconForWorld, OrbIcon, BattleEffect, SpawnEnemy, OrbMachine,
     OrbMachineMerged, ExitOrbMachine, BonusShop, EventShop, EggStorage, EggStorageOverflow, WatchVideo,
     DebugTools)

/// Whether an icon is drawn over its widget or behind it.
ENUM(RenderQueueModifierID, FRONT, BACK)

ENUM(DrawnObjectLifeCycle, Start, EnterDie, DeathLootCreate, Death)
ENUM(DragonPowerHeadlineStyleID, SpecificToEveryDragon, OverallDelta)

/// What triggers a tap behaviour.
ENUM(TapBehaviorInput, None = 0, Default = 1, Tap = 2, DoubleTap = 4, ActionBtn = 8, Work = 16)
