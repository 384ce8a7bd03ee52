#include <gmock/gmock.h>

#include "engine/text/Localization.h"
#include "level/BringHomeFromEvent.h"
#include "loot/Currencies.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/engine/SaveLoad.h"
#include "tests/game/level/LevelLife.h"

namespace {
struct Suitcase : LevelLife {
    static void Wait(double seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) RunFrame(false);
    }
};
}  // namespace

TEST_F(Suitcase, AnOfferIsPaidForOnceAndOnlyIfItGivesSomething) {
    Play();
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find("Flower_3");
    LootAdsDefinition empty, two;
    two.m_Type = 2;
    two.GroupProb = 1'000'000;
    two.ItemID = {"Flower_5"};
    two.ItemCnt = {2};
    int before = Count("Flower_5"), uses = 0;
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 12);
    using Offer = BringHomeFromEventDefinition;
    for (LootAdsDefinition* loot : {&empty, &two}) {
        auto offer = Make<Offer>(kind, loot, Vector2(), Offer::PanelType::BringHome,
                                 Callback<void()>{Game::S().CurrentLevel.Get(), [&] { ++uses; }});
        offer->Pay(CurrencyID::Emblems, 13);
        offer->Pay(CurrencyID::Emblems, 5);
        offer->Pay(CurrencyID::Emblems, 5);
    }
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), 7);
    EXPECT_EQ(uses, 1);
    Wait(2);  // they fly to their places
    EXPECT_EQ(Count("Flower_5"), before + 2);
}

TEST_F(Suitcase, SendingAnObjectHomeShowsItsNameAndHowManyAreLeft) {
    Localization::Initialize();
    Localization::SetLanguageCode("en");
    Play();
    Go("Level_1");
    Ref<DrawnObject> suitcase = Put("Event_Suitcase_Toys");
    Wait(1);
    int uses = 0;
    for (std::string left : {"today: 2", "today: 1", "today: 2", "today: 1", "suitcase is empty"}) {
        Currencies::SetCurrencyAmount(CurrencyID::Emblems, 60);
        suitcase->Tapped();
        Wait(0.5);
        if (uses++ == 2)  // the offer stays open until the next day
            frameclock::SetUtcStart(DateTime::UtcNow().AddDays(1).Ticks() -
                                    int64_t(Time::FrameClock() * 1e7));
        PopupManager::GetCurrentDefinition().As<BringHomeFromEventDefinition>()->Pay(CurrencyID::Emblems, 60);
        Wait(1);
        auto note = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        ASSERT_TRUE(note);
        std::string last = SaveLoad::LoadBringHomeData().m_prefabs.back();
        EXPECT_EQ(note->FocalObject, last);
        EXPECT_THAT(note->BodyText, testing::HasSubstr(MatchObjectDefinition::Find(last)->Name()));
        EXPECT_THAT(note->BodyText, testing::HasSubstr(left));
        PopupManager::HideCurrent();
        Wait(2);
    }
    EXPECT_FALSE(suitcase);
}
