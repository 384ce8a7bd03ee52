#include "features/PreregistrationGift.h"

#include "core/services/ServiceLocator.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "foundation/TimerService.h"
#include "loot/LootAdsDefinition.h"
#include "popups/ModalDialogDefinition.h"
#include "tests/game/objects/merge/Merging.h"

TEST_F(Merging, ThePreregistrationGiftForJapanComesOnceAndOnlyInTime) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Play({"####"});
    level->ID = "Level_Home";
    auto isGiven = [&](const char* locale, int day) {
        Device::SetLocale(locale);
        frameclock::SetUtcStart(DateTime(2020, 9, day).Ticks());
        RunFrame();
        return bool(PreregistrationGift::TryGive());
    };
    EXPECT_FALSE(isGiven("ja_JP", 7)) << "there is nothing to give";
    auto seeds = std::make_shared<LootAdsDefinition>();
    seeds->GroupProb = 1'000'000;
    seeds->m_Type = 2;
    seeds->ItemID = {"Seed"};
    seeds->ItemCnt = {2};
    LootAdsDefinition::S().Definitions.Add("17", seeds);
    EXPECT_FALSE(isGiven("de_DE", 7));
    EXPECT_FALSE(isGiven("ja_JP", 8));
    EXPECT_TRUE(isGiven("ja_JP", 7));
    EXPECT_FALSE(isGiven("ja_JP", 7));
    ASSERT_EQ(Count("Loot_Orb_1_Root"), 1);
    EXPECT_EQ(DrawnObject::GetAllDrawnObjects()[0]->CustomLootBundle()->Count(), 2);
}
