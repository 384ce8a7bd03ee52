#include "commerce/offers/BundleService.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "foundation/TimerService.h"
#include "loot/Currencies.h"
#include "loot/CurrencyStorage_FixUp.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "save/store/PersistencyService.h"
#include "services/GameStatsService.h"
#include "shop/ShopSaveManager.h"
#include "tests/game/objects/merge/Merging.h"

/// Seeds are worth 40 each, and there is a store for 100 stone.
struct PickUps : Merging {
    void SetUp() override {
        Merging::SetUp();
        Put("Stone_Overflow.node", R"({"name": "Stone_Overflow", "DrawnObject": {}})");
        auto overflow = std::make_unique<MatchObjectDefinition>();
        overflow->PrefabName = "Stone_Overflow";
        overflow->UsesDynamicStrength = overflow->Saves = true;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(overflow));
        Kind("Seed").Strength = 40.9f;
        Currencies::S().CurrencyCaps.Set(CurrencyID::Stone, 100);
        Currencies::S().CurrencyCaps.Set(CurrencyID::Energy, 7);
    }
    using Merging::Put;

    bool Tap(const char* hook, int column = 0) {
        Ref<DrawnObject> stone = Put("Seed", column, 0);
        RunFrame();
        bool isTaken = CustomCalls::Run(hook, stone);
        for (int i = 0; i < 3; ++i) RunFrame();
        EXPECT_EQ(!stone, isTaken);
        if (stone) stone->DestroyDrawnObject_Immediate(DeathReasonID::Debug);
        return isTaken;
    }
    static int Stone() { return Currencies::GetCurrencyAmount(CurrencyID::Stone); }
};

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

TEST_F(PickUps, ABoughtChestLosesNothingWhenStorageIsFull) {
    ServiceLocator& services = ServiceLocator::Instance();
    services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    services.BootService(ServiceLocator::Of<IGameStatsService>(Make<GameStatsService>()));
    services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    services.BootService(ServiceLocator::Of<IBundleService>(Make<BundleService>()));
    ZoServices::GetBundleService().AddBundle(
        {"starter_pack_bundle",
         {{"Seed"}, {"Seed"}, {"Stone_2_Root", BundleItemType::STONE, 50}, {"", BundleItemType::GEM, 250}}});
    Kind("Sprout").TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    Play({"####"});
    Currencies::SetCurrencyAmount(CurrencyID::Stone, 90);
    ShopSaveManager::S().DidPurchaseStarterPack = true;
    Ref<DrawnObject> chest = Put("Sprout", 0, 0);
    chest->AddComponent<Component_OnTapBehavior>();
    RunFrame();
    EXPECT_TRUE(CustomCalls::Run("CustomCall_StarterPackDialogOpen", chest));
    for (int i = 0; i < 3; ++i) RunFrame();
    EXPECT_FALSE(chest);
    EXPECT_EQ(Stone(), 100);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 250);
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object->PrefabName == "Stone_Overflow")
            EXPECT_EQ(object->Strength(), 40);
        else
            EXPECT_EQ(object->CustomLootBundle()->Count(), 2) << object->ToString();
    EXPECT_EQ(DrawnObject::GetAllDrawnObjects().Count(), 2);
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
