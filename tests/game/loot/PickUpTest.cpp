#include "loot/CurrencyStorage_FixUp.h"
#include "tests/game/loot/PickUps.h"

TEST_F(PickUps, WhatDoesNotFitIsLeftInTheSamePlace) {
    Play({"####"});
    Currencies::SetCurrencyAmount(CurrencyID::Stone, 90);
    EXPECT_TRUE(Tap("CustomCall_StoneTapped"));
    EXPECT_EQ(Stone(), 100);
    ASSERT_EQ(Count("Stone_Overflow"), 1);
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        EXPECT_EQ(object->Strength(), 30) << object->ToString();
    EXPECT_TRUE(Board::Instance()->GetCell(0, 0)->m_occupant);
    EXPECT_FALSE(Tap("CustomCall_StoneTapped", 1)) << "the store is full";

    Currencies::SetCurrencyAmount(CurrencyID::Stone, 90);
    Put("Sprout", 3, 0);
    EXPECT_FALSE(Tap("CustomCall_StoneTapped", 1)) << "the rest wouldn't fit";
    Currencies::SetCurrencyAmount(CurrencyID::Stone, 60);
    EXPECT_TRUE(Tap("CustomCall_StoneTapped", 1));
    EXPECT_EQ(Stone(), 100);
    EXPECT_EQ(Count("Stone_Overflow"), 1);
}

TEST_F(PickUps, OtherCurrenciesAreTakenAtOnce) {
    Play({"##"});
    Currencies::SetCurrencyAmount(CurrencyID::Energy, 5);
    EXPECT_TRUE(Tap("CustomCall_EnergyTapped"));
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Energy), 7) << "the rest is lost";
    EXPECT_TRUE(Tap("CustomCall_PremiumTapped"));
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 40);
    EXPECT_TRUE(Tap("CustomCall_PointsTapped"));
    EXPECT_EQ(level->Points, 40);
}

TEST_F(PickUps, StorageCapsAreAtLeastThoseOfTheBuildings) {
    Play({"##"});
    level->Data.IsAHomeArea = true;
    Kind("Seed").Categories.Add(CategoryID::StoneStorage);
    Kind("Seed").Strength = 500;
    for (int x : {0, 1}) Put("Seed", x, 0);
    RunFrame();
    CurrencyStorage_FixUp::CheckStorage();
    EXPECT_EQ(Currencies::GetCurrencyCap(CurrencyID::Stone), 1000);
    Currencies::S().CurrencyCaps.Set(CurrencyID::Stone, 1800);
    CurrencyStorage_FixUp::CheckStorage();
    EXPECT_EQ(Currencies::GetCurrencyCap(CurrencyID::Stone), 1800);
}
