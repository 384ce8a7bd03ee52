#pragma once
#include <string>

#include "data/CurrencyID.h"
#include "data/TableNames.h"
#include "foundation/Ranges.h"

/// The numbers that tune the whole game, from the table "Globals". Read once, at the start of the data load.
struct TableValues {
    // Storage
    int BaseCoinStorage = 0, BaseStoneStorage = 0, BasePremiumStorage = 0, BaseEnergyStorage = 0,
        BaseLifeStorage = 0;
    /// The capacity before earned extras; 0 for a currency without a cap.
    int BaseStorageOf(CurrencyID currency) const;

    // Prices in gems, and a new player's wallet
    int EnergyCostInPremium = 0, EnergyEveryNMinutes = 0;
    int LifeCostPerEachInPremium = 0, LifeCostToRefill = 0, LifeEveryNMinutes = 0;
    int Booster_Initial_Value_Shovel = 0, Booster_Initial_Value_Bomb = 0, Booster_Initial_Value_Swapper = 0;
    int PremiumCostShovel = 0, PremiumCostBomb = 0, PremiumCostSwapper = 0;
    int PremiumCostBundleShovel = 0, PremiumCostBundleBomb = 0, PremiumCostBundleSwapper = 0;
    int ShovelBundleSize = 0, BombBundleSize = 0, SwapperBundleSize = 0;

    // Board and dragons
    int MaxConcurrentHarvesters = 0;
    int TilesLeftAtWhichToAddLevelDyingVFX = 0;
    float PointsForHealingByPullingObjectOff = 0;
    bool DropBonusPoints_InHomeLevels = false, DropBonusPoints_InAwayLevels = false;
    int DropBonusPoints_MinStars = 0;
    ObjectName InactivationMatchObjectDefKey;
    int ForbiddenHarvestVezPower = 0;  // the dragon power needed for the harvest pause

    // Levels and their rewards
    RangeF SpeedBonusPointsMultiplier;
    float GoodTimeMultForDefaultBestTime = 0;
    float WinDeadTileRestorePointsMult = 0;
    float ChanceToGetFreeItemOnLevelRecomplete = 0;
    float RareEggChance = 0;
    float EliteNestChance = 0, ExaltedNestChance = 0;
    float BasicEggIsFreeChance = 0, BasicEggIsFreeChance_VictoryChest = 0, ChanceOfBasicEggIfNotFree = 0;
    ObjectName LevelProgressReward2, LevelProgressReward3;
    int WinsToReward1 = 0, WinsToReward2 = 0, WinsToReward3 = 0, WinRequirementIncrement = 0;
    RangeI CountRangePerNormalFreeItem;
    float ChanceOfFreeEggChest = 0, ChanceOfFreeEggVaultInsteadOfChest = 0;

    // Magic pool: the scenes in which it works, as flags, and the seconds per harvest
    int MagicPoolValidScene = 0;
    int MagicHarvestCommon = 0, MagicHarvestUncommon = 0, MagicHarvestRare = 0, MagicHarvestEpic = 0,
        MagicHarvestLegendary = 0, MagicHarvestMythical = 0;

    // These may be missing from the table.
    int EggStorage_CellsPerRow = 15, EggStorage_MinRow = 7, EggStorage_GrayRow = 3,
        EggStorage_LockedCellSize = 10, EggStorage_MaxRow = 100, EggStorage_CellUnlockCost = 1,
        EggStorage_InitialCellSize = 20;
    int EventCharger_UnlockCost = 800;
    float OrbMachine_MakeBubbleIdleTime = 300;  // seconds
    float ConnectTimeOut = 15;                  // seconds
    int EventShop_ToOrb_Count = 1, OrbView_SortingCost = 10;

    static void Describe(Fields<TableValues>& fields);
    static const TableValues& Get();
    /// Throws if a required value is missing. Does nothing once loaded.
    static void Load();
};
