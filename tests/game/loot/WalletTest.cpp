#include <climits>

#include "core/game/GameSettings.h"
#include "core/game/SavedParts.h"
#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "level/LevelData.h"
#include "loot/ChaliceTestManager.h"
#include "loot/Currencies.h"
#include "loot/PermaCostIncManager.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PersistencyService.h"
#include "tests/game/ui/UiTesting.h"

using C = CurrencyID;

/// Stores for 1,000 coins, 500 stone and 7 chalices, and a screen.
struct Wallet : GameScreen {
    void SetUp() override {
        GameScreen::SetUp();
        TableValues::Load();
        Currencies::Init();
    }
    static int Amount(C currency) { return Currencies::GetCurrencyAmount(currency); }
    static int Cap(C currency) { return Currencies::GetCurrencyCap(currency); }
    static int SecondsToNextEnergy() { return Currencies::S().s_nextEnergyTime->SecondsLeft(); }
};

TEST_F(Wallet, CreditingReturnsWhatDoesNotFit) {
    struct Case {
        C currency;
        int held, credit, amount, remainder;
    };
    for (Case each : {Case{C::Emblems, 995, 10, 1000, 5},
                      {C::Emblems, 1000, 10, 1000, 10},
                      {C::Emblems, 1010, 10, 1010, 10},  // a save may have more than fits
                      {C::Emblems, 20, -50, 0, 0},
                      {C::Energy, 15, 1, 15, 1},
                      {C::Premium, 999'999, 10, 1'000'009, 0},
                      {C::Premium, INT_MAX - 1, 10, INT_MAX, 0},
                      {C::Copper, 100, 7, 107, 0},
                      {C::Rewarded, 0, 5, 0, 5}}) {
        if (each.held) Currencies::SetCurrencyAmount(each.currency, each.held);
        EXPECT_EQ(Currencies::Credit(each.currency, each.credit), each.remainder) << EnumText(each.currency);
        EXPECT_EQ(Amount(each.currency), each.amount) << EnumText(each.currency);
    }
    EXPECT_FALSE(Currencies::IsFull(C::Premium));
    Currencies::SetCurrencyAmount(C::Stone, 505, false);
    EXPECT_EQ(Amount(C::Stone), 500);
}

TEST_F(Wallet, GemsCanBeLocked) {
    Currencies::SetCurrencyAmount(C::Premium, 5);
    EXPECT_TRUE(Currencies::CanAfford(C::Premium, 5));
    EXPECT_FALSE(Currencies::CanAfford(C::Premium, 6));
    GameSettings::S().NoPurchaseModeOn = true;
    EXPECT_FALSE(Currencies::CanAfford(C::Premium, 1));
    EXPECT_TRUE(Currencies::CanAfford(C::Premium, 0));
    EXPECT_TRUE(Currencies::CanAfford(C::Emblems, 0));
}

TEST_F(Wallet, CapsGrowAndShrinkButNotBelowTheInitialOne) {
    Currencies::UpdateCurrencyCap(C::Emblems, 200, false);
    Currencies::SetCurrencyAmount(C::Emblems, 1100);
    Currencies::UpdateCurrencyCap(C::Emblems, -50, false);
    EXPECT_EQ(Cap(C::Emblems), 1150);
    Currencies::UpdateCurrencyCap(C::Emblems, -500, false);
    EXPECT_EQ(Cap(C::Emblems), 1000);
    EXPECT_EQ(Amount(C::Emblems), 1100) << "the building was only moved";
    Currencies::UpdateCurrencyCap(C::Emblems, -500, true);
    EXPECT_EQ(Amount(C::Emblems), 1000);
}

TEST_F(Wallet, NewPlayersGetTheTablesAmountsAndASaveReplacesThem) {
    Currencies::SetNewGameData();
    EXPECT_EQ(Amount(C::Emblems), 95);
    EXPECT_EQ(Amount(C::Stone), 30);
    EXPECT_EQ(Amount(C::Premium), 200);
    EXPECT_EQ(Amount(C::Energy), 15) << "more than what refills automatically";
    EXPECT_EQ(SecondsToNextEnergy(), 900);

    Currencies::UpdateCurrencyCap(C::Stone, 100, false);
    Currencies::SetCurrencyAmount(C::Stone, 650);
    Currencies::S().s_nextEnergyTime.emplace(-5000);
    SaveData_PlayerData saved;
    Currencies::SavePart(saved);
    Currencies::Charge(C::Stone, 650);
    Currencies::UpdateCurrencyCap(C::Stone, -100, false);
    Currencies::SetNewGameData();
    Currencies::LoadPart(saved);
    EXPECT_EQ(Amount(C::Stone), 650);
    EXPECT_EQ(Cap(C::Stone), 600);
    EXPECT_EQ(Amount(C::Emblems), 95);
    EXPECT_EQ(SecondsToNextEnergy(), -5000);
}

TEST_F(Wallet, LivesAreCountedButNoLongerRegenerate) {
    int lives = Cap(C::Life);
    ASSERT_GT(lives, 1);
    Currencies::SetCurrencyAmount(C::Life, 1);
    EXPECT_EQ(Currencies::LifeDepleted(), lives - 1);
    LogCapture log;
    Currencies::UpdateLifeFromAppointment();
    EXPECT_TRUE(log.Has("'Life' currency is deprecated!"));
    EXPECT_EQ(Amount(C::Life), 1);
    Currencies::SetNewGameData_IndividualCurrency(C::Life);
    EXPECT_EQ(Currencies::LifeDepleted(), 0) << "life that doesn't fit is lost";
    EXPECT_STREQ(Currencies::CurrencyIconPrefab(C::Life), "Icon_Currency_Life");
}

TEST_F(Wallet, PermanentPriceIncreasesAreSaved) {
    for (int i = 0; i < 2; ++i) PermaCostIncManager::ItemPurchasedWithIncrementTag("Eggs", 5);
    EXPECT_EQ(SavedParts<SaveData_PlayerData>::Make().m_permaCostIncs.PermaIncrements.Get("Eggs"), 10);
}

TEST_F(Wallet, ChalicesRefillOverTime) {
    Currencies::S().k_energyEveryNSeconds = 600;
    struct Case {
        int secondsFromNow, held, amount, next;
    };
    for (Case each :
         {Case{-1000, 0, 2, 200}, {0, 0, 1, 600}, {5, 0, 0, 5}, {90'000, 0, 0, 600}, {-60'000, 3, 7, 600}}) {
        Currencies::SetCurrencyAmount(C::Energy, each.held);
        Currencies::S().s_nextEnergyTime.emplace(each.secondsFromNow);
        Currencies::UpdateEnergyFromAppointment();
        EXPECT_EQ(Amount(C::Energy), each.amount) << each.secondsFromNow;
        EXPECT_EQ(SecondsToNextEnergy(), each.next) << each.secondsFromNow;
    }
    Currencies::S().k_energyEveryNSeconds = 0;
    Currencies::SetCurrencyAmount(C::Energy, 0);
    Currencies::S().s_nextEnergyTime.emplace(-50);
    Currencies::UpdateEnergyFromAppointment();
    EXPECT_EQ(Amount(C::Energy), 1);
}

TEST_F(Wallet, ChalicesCanBeRefilledForGems) {
    Currencies::S().EnergyAdditional = 3;
    Currencies::SetCurrencyAmount(C::Energy, 8);
    Currencies::SetCurrencyAmount(C::Premium, 14);
    Currencies::ShowRefillEnergyDialog();
    Run();
    EXPECT_FALSE(View()) << "there is more energy than the usual seven";
    EXPECT_EQ(Currencies::CostToRefillEnergy(), 0);
    EXPECT_EQ(Currencies::CostToRefillEnergyMax(), 10);

    GameSettings::S().FillAllEnergy = true;
    EXPECT_EQ(Currencies::CostToRefillEnergy(), 10);
    Currencies::ShowRefillEnergyDialog();
    Run();
    EXPECT_EQ(View()->Find("Buttons/Price/Cost")->GetComponent<UiLabel>()->Text(), "10");
    Currencies::Credit(C::Energy, 1);  // one comes while the player thinks
    Press("Buttons/Orange");
    EXPECT_EQ(Amount(C::Energy), 10);
    EXPECT_EQ(Amount(C::Premium), 9);

    Currencies::Charge(C::Energy, 2);
    Currencies::ShowRefillEnergyDialog();
    Run();
    Press("Buttons/Orange");
    EXPECT_EQ(Amount(C::Energy), 8);
    EXPECT_EQ(Amount(C::Premium), 9);
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "ModalDialogGeneric1Button")
        << "it says that there aren't enough gems";
}

TEST_F(Wallet, ChalicesMissingForALevelCanBeBought) {
    Currencies::SetCurrencyAmount(C::Energy, 5);
    Currencies::SetCurrencyAmount(C::Premium, 14);
    Currencies::ShowNotEnoughEnergyDialog();
    Run();
    Press("Buttons/Orange");
    EXPECT_EQ(Amount(C::Energy), 7);
    EXPECT_EQ(Amount(C::Premium), 4);
    Currencies::ShowNotEnoughEnergyDialog();
    Run();
    EXPECT_FALSE(View()) << "there is enough energy";
}

TEST_F(Wallet, ChaliceSettingsOverrideTheTables) {
    LevelData level;
    level.LevelID = "Level_A";
    level.EnergyCostDef = 1;
    EXPECT_EQ(ChaliceTestManager::GetChaliceStartingCount(), 15);
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    auto& store = ServiceLocator::Instance().GetService<IPersistencyService>();
    for (const char* broken : {"{\"chaliceCap\": ", "{\"chaliceCap\": \"many\"}"}) {
        store.SetString("sttg/chalicedata", broken);
        LogCapture log;
        EXPECT_EQ(ChaliceTestManager::GetChaliceCap(), 7);
        EXPECT_TRUE(log.Has("[CHALICE] Exception while deserialing chalice data: "));
    }
    store.SetString("sttg/chalicedata", R"({"chaliceCap": 12, "chaliceCostByLevelId": {"Level_A": 3}})");
    EXPECT_EQ(ChaliceTestManager::GetChaliceCap(), 12);
    EXPECT_EQ(ChaliceTestManager::GetChaliceRefreshDurationInSeconds(600), 600);
    EXPECT_EQ(level.EnergyCost(), 3);
    level.LevelID = "Level_B";
    EXPECT_EQ(level.EnergyCost(), 1);
}

TEST_F(Wallet, AmountsAreSplitIntoObjects) {
    Map<int, ObjectName> worths{{5, "five"}, {50, "fifty"}, {0, "nothing"}};
    EXPECT_EQ(Currencies::GetCurrencyRewards(worths, 112).Items(),
              (std::vector<std::string>{"fifty", "fifty", "five", "five"}));
}

TEST_F(Wallet, TheBarFollowsTheAmountAndTheCap) {
    Currencies::SetCurrencyAmount(C::Emblems, 500);
    Ref<Node> bar = AddChild(screen->Find("Interface/HUD"), FindTemplate("Purse"))->Find("Coins");
    auto number = [&] { return bar->Find("Amount")->GetComponent<UiLabel>()->Text(); };
    auto share = [&] { return bar->Find("Share")->GetComponent<UiProgressBar>()->Value(); };
    Run(1);
    EXPECT_EQ(number(), "500");
    EXPECT_FLOAT_EQ(share(), 0.5f);
    Currencies::Credit(C::Emblems, 250);
    Run(1);
    EXPECT_EQ(number(), "510");
    EXPECT_FLOAT_EQ(share(), 0.51f);
    Currencies::UpdateCurrencyCap(C::Emblems, 500, false);
    Run(100);
    EXPECT_EQ(number(), "750");
    EXPECT_FLOAT_EQ(share(), 0.5f);
    Currencies::MakeSureCapIsAtLeast(C::Emblems, 3000);
    Run(1);
    EXPECT_FLOAT_EQ(share(), 0.25f) << "only the store has grown";
    Currencies::Charge(C::Emblems, 750);
    Run(1);
    EXPECT_EQ(number(), "375");
}
