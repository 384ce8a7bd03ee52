#include "board/fog/Component_FogArea.h"
#include "board/fog/HomeMapUnlock.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/PriceButton.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "save/engine/ZoSaveLoad.h"
#include "tests/game/ui/UiTesting.h"

struct LandPrices : GameScreen {};

TEST_F(LandPrices, UnaffordableOnesLookDifferent) {
    Ref<Node> button = FindTemplate("LandPrice")->Create(screen);
    auto amount = button->Find("Price/Amount")->GetComponent<UiLabel>();
    auto lookFor = [&](int money) {
        Currencies::SetCurrencyAmount(CurrencyID::Stone, money);
        PriceButton::Show(amount, CurrencyID::Stone, 1500);
        return button->GetComponent<UiSprite>()->GetSprite();
    };
    Ptr<Sprite> usual = lookFor(1500);
    EXPECT_NE(lookFor(1499), usual);
    EXPECT_EQ(lookFor(1501), usual);
    EXPECT_EQ(amount->Text(), "1,500");
}

TEST_F(LandPrices, PayingOneOfThreeIsEnough) {
    MatchObjectDefinition sign;
    struct Case {
        const char* button;
        CurrencyID currency;  // none for points
        int price;
    };
    for (Case each : {Case{"Resource", CurrencyID::Stone, 1500},
                      {"Score", CurrencyID::NONE, 900},
                      {"Premium", CurrencyID::Premium, 20}}) {
        Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
        auto marker = Node::Create("Marker")->AddComponent<DrawnObject>();
        marker->Definition = &sign;
        marker->InitAsDrawOnly();
        auto area = marker->AddComponent<Component_FogArea>();
        auto goal = Make<Goal>(GoalData{.ObjectiveType = GameActionTypeID::DragonPowerPlus,
                                        .ResourceType = 2,
                                        .ResourceCost = 1500,
                                        .ScoreCost = 900,
                                        .PremiumCost = 20});
        goal->ForceComplete();
        area->Init(nullptr, {}, goal);
        auto pay = [&](int money) {
            if (each.currency == CurrencyID::NONE)
                level->Points = money;
            else
                Currencies::SetCurrencyAmount(each.currency, money);
            if (!View()) area->Tapped();
            Run();
            EXPECT_EQ(View()->Find("Resource/Price/Amount")->GetComponent<UiLabel>()->Text(), "1,500");
            Press(each.button);
            if (money >= each.price) Press("Yes");
            return each.currency == CurrencyID::NONE ? level->Points
                                                     : Currencies::GetCurrencyAmount(each.currency);
        };
        EXPECT_EQ(pay(each.price - 1), each.price - 1) << each.button;
        EXPECT_FALSE(area->IsClearing());
        int saves = ZoSaveLoad::S().saveCount;
        EXPECT_EQ(pay(each.price), 0) << each.button;
        EXPECT_GT(ZoSaveLoad::S().saveCount, saves) << "the land must not be lost if the game ends now";
        EXPECT_TRUE(goal->PlusCompleted);
        EXPECT_TRUE(area->IsClearing());
        EXPECT_FALSE(View());
    }
}

TEST_F(LandPrices, PlayersWithLockedGemsAreToldSo) {
    GameSettings::S().NoPurchaseModeOn = true;
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 20);
    PriceButton::AskToPay(CurrencyID::Premium, 20, "Obj/Name/Premium_1_Root", {});
    Run();
    ASSERT_TRUE(View());
    EXPECT_TRUE(PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>());
}
