#include "core/game/TableValues.h"

#include "data/RowReader.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"

namespace {
struct Loaded {
    TableValues values;
    bool isLoaded = false;
};
}  // namespace

const TableValues& TableValues::Get() {
    return Static<Loaded>().values;
}

int TableValues::BaseStorageOf(CurrencyID currency) const {
    switch (currency) {
        case CurrencyID::Emblems: return BaseCoinStorage;
        case CurrencyID::Stone: return BaseStoneStorage;
        case CurrencyID::Premium: return BasePremiumStorage;
        case CurrencyID::Energy: return BaseEnergyStorage;
        case CurrencyID::Life: return BaseLifeStorage;
        case CurrencyID::Booster_Shovel:
        case CurrencyID::Booster_Bomb:
        case CurrencyID::Booster_Swapper: return 99;
        default: return 0;
    }
}

void TableValues::Load() {
    Loaded& loaded = Static<Loaded>();
    if (loaded.isLoaded) return;
    auto cells = ExcelTextDatabase::GetTwoColumnDictionary("Variable", "Value", ExcelTextDatabase::Globals);
    for (const FieldInfo& field : FieldsOf<TableValues>().All()) {
        if (cells.ContainsKey(field.name))
            ReadCell(cells[field.name], *field.type, field.In(&loaded.values));
        else if (field.required)
            throw RangeError("the table Globals lacks " + field.name);
        else
            LogError("Globals表没有配置属性" + field.name +
                     "使用默认值:" + ToJson(*field.type, field.In(&loaded.values)).Text());
    }
    loaded.isLoaded = true;
}

void TableValues::Describe(Fields<TableValues>& fields) {
    using T = TableValues;
    fields.Require("Base Coin Storage", &T::BaseCoinStorage)
        .Require("Base Stone Storage", &T::BaseStoneStorage);
    fields.Require("Base Premium Storage", &T::BasePremiumStorage)
        .Require("Base Energy Storage", &T::BaseEnergyStorage);
    fields.Require("Base Life Storage", &T::BaseLifeStorage);
    fields.Require("Chance of Free Item on Level Recomplete", &T::ChanceToGetFreeItemOnLevelRecomplete);
    fields.Require("Max Concurrent Monsters Harvesting", &T::MaxConcurrentHarvesters);
    fields.Require("Speed Bonus Points Multiplier Range", &T::SpeedBonusPointsMultiplier);
    fields.Require("Multiplier of Level Good Time to get Default Best Time",
                   &T::GoodTimeMultForDefaultBestTime);
    fields.Require("Dead Tile Revival Points Multiplier On Level Win", &T::WinDeadTileRestorePointsMult);
    fields.Require("Dead Tile Revival Points Multiplier On Pull Object Off",
                   &T::PointsForHealingByPullingObjectOff);
    fields.Require("Tiles Left At Which To Add Level Dying VFX", &T::TilesLeftAtWhichToAddLevelDyingVFX);
    fields.Require("Premium Cost per Energy", &T::EnergyCostInPremium);
    fields.Require("Energy Every N Minutes", &T::EnergyEveryNMinutes);
    fields.Require<&T::DropBonusPoints_InHomeLevels>();
    fields.Require<&T::DropBonusPoints_InAwayLevels>();
    fields.Require<&T::DropBonusPoints_MinStars>();
    fields.Require("Rare Egg Chance in Level Rewards", &T::RareEggChance);
    fields.Require("Pick and Choose Rewards: Elite Nest Chance", &T::EliteNestChance);
    fields.Require("Pick and Choose Rewards: Exalted Nest Chance", &T::ExaltedNestChance);
    fields.Require("Pick and Choose Rewards: Basic Egg Free Chance", &T::BasicEggIsFreeChance);
    fields.Require("Pick and Choose Rewards: Basic Egg Free Chance - Victory Chests",
                   &T::BasicEggIsFreeChance_VictoryChest);
    fields.Require("Pick and Choose Rewards: Chance of Basic Egg if Not Free", &T::ChanceOfBasicEggIfNotFree);
    fields.Require("Level_Progress_Reward_2", &T::LevelProgressReward2)
        .Require("Level_Progress_Reward_3", &T::LevelProgressReward3);
    fields.Require("Level_WinsToReward1", &T::WinsToReward1)
        .Require("Level_WinsToReward2", &T::WinsToReward2);
    fields.Require("Level_WinsToReward3", &T::WinsToReward3)
        .Require("Level_WinsToReward_Inc", &T::WinRequirementIncrement);
    fields.Require("BringHome_CountRangePerNormalFreeItem", &T::CountRangePerNormalFreeItem);
    fields.Require("BringHome_ChanceOfFreeNestChest", &T::ChanceOfFreeEggChest);
    fields.Require("BringHome_ChanceOfFreeVaultInsteadOfChest", &T::ChanceOfFreeEggVaultInsteadOfChest);
    fields.Require("Premium Cost per Life", &T::LifeCostPerEachInPremium);
    fields.Require("Premium Cost to refill Life", &T::LifeCostToRefill)
        .Require("Life Every N Minutes", &T::LifeEveryNMinutes);
    fields.Require<&T::Booster_Initial_Value_Shovel>();
    fields.Require<&T::Booster_Initial_Value_Bomb>();
    fields.Require<&T::Booster_Initial_Value_Swapper>();
    fields.Require("Premium Cost per Shovel", &T::PremiumCostShovel)
        .Require("Premium Cost per Bomb", &T::PremiumCostBomb);
    fields.Require("Premium Cost per Swapper", &T::PremiumCostSwapper);
    fields.Require("Premium Cost per Many Shovel", &T::PremiumCostBundleShovel);
    fields.Require("Premium Cost per Many Bomb", &T::PremiumCostBundleBomb);
    fields.Require("Premium Cost per Many Swapper", &T::PremiumCostBundleSwapper);
    fields.Require("Shovel Bundle Size", &T::ShovelBundleSize)
        .Require("Bomb Bundle Size", &T::BombBundleSize);
    fields.Require("Swapper Bundle Size", &T::SwapperBundleSize);
    fields.Require("InactivationMatchObjectDefinition", &T::InactivationMatchObjectDefKey);
    fields.Require("Magic_Pool_Valid_Scene", &T::MagicPoolValidScene);
    fields.Require("Magic_Harvest_Common_Time", &T::MagicHarvestCommon);
    fields.Require("Magic_Harvest_Uncommon_Time", &T::MagicHarvestUncommon);
    fields.Require("Magic_Harvest_Rare_Time", &T::MagicHarvestRare)
        .Require("Magic_Harvest_Epic_Time", &T::MagicHarvestEpic);
    fields.Require("Magic_Harvest_Legendary_Time", &T::MagicHarvestLegendary);
    fields.Require("Magic_Harvest_Mythical_Time", &T::MagicHarvestMythical);
    fields.Require<&T::ForbiddenHarvestVezPower>();

    fields.Add<&T::EggStorage_CellsPerRow>().Add<&T::EggStorage_MinRow>();
    fields.Add<&T::EggStorage_GrayRow>().Add<&T::EggStorage_LockedCellSize>();
    fields.Add<&T::EggStorage_MaxRow>().Add<&T::EggStorage_CellUnlockCost>();
    fields.Add<&T::EggStorage_InitialCellSize>();
    fields.Add<&T::EventCharger_UnlockCost>();
    fields.Add<&T::OrbMachine_MakeBubbleIdleTime>().Add<&T::ConnectTimeOut>();
    fields.Add<&T::EventShop_ToOrb_Count>().Add<&T::OrbView_SortingCost>();
}
