#include "commerce/offers/BundleService.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "foundation/TimerService.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "save/store/PersistencyService.h"
#include "services/GameStatsService.h"
#include "shop/ShopSaveManager.h"
#include "tests/game/loot/PickUps.h"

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
