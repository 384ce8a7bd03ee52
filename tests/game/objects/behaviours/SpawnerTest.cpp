#include "objects/behaviours/Component_Spawner.h"

#include "core/game/Game.h"
#include "loot/Currencies.h"
#include "objects/behaviours/DirectUpgradeObject.h"
#include "objects/merge/DiscoveryChain.h"
#include "popups/PopupManager.h"
#include "popups/UIPanelManager.h"
#include "tests/game/objects/merge/Merging.h"

/// Flowers throw out two seeds per second.
struct Spawners : Merging {
    void SetUp() override {
        Merging::SetUp();
        Kind("Flower").SpawnDefinition = std::make_unique<SpawnBehaviorDefinition>();
        spawns = Kind("Flower").SpawnDefinition.get();
        spawns->SpawnNearby = "Seed";
        spawns->SpawnPulseSecondsRange = RangeF{1, 1};
        spawns->SpawnCountPerPulse = {2, 2};
        spawns->SpawnRadius = 3;
        Kind("Seed").MatchRecipe = nullptr;
    }
    SpawnBehaviorDefinition* spawns;
};

TEST_F(Spawners, EachSpawnCostsAChargeUnlessThereIsNoRoom) {
    spawns->SpawnCycleCharges = 2;
    Play({"1###", "####"});
    Ref<DrawnObject> flower = Put("Flower", 0, 1);
    Wait(3);
    EXPECT_EQ(Count("Seed"), 0) << "nothing grows on dead land";
    board->GetCell(0, 1)->TryInstantHeal();
    Wait(1.5f);
    EXPECT_EQ(Count("Seed"), 2);
    EXPECT_EQ(flower->m_spawnChargesLeft, 1);
    for (int x = 0; x < 8; ++x)
        if (board->EmptyLivingCells.Count() > 3 && !board->GetCell(x / 2, x % 2)->m_occupant)
            Put("Sprout", x / 2, x % 2);
    Wait(3);
    EXPECT_EQ(Count("Seed"), 3);
    EXPECT_EQ(flower->m_spawnChargesLeft, 1) << "incomplete spawns use no charge";
    for (const Ref<DrawnObject>& seed : List(DrawnObject::Here().DrawnObjectLists[&Kind("Seed")]))
        seed->DestroyDrawnObject();
    Wait(3);
    EXPECT_EQ(Count("Seed"), 2);
    EXPECT_EQ(flower->m_spawnChargesLeft, 0);
    ExpectConsistent();
}

TEST_F(Spawners, ChargesLeftAreSavedAndInactiveOnesStop) {
    spawns->SpawnCycleCharges = 5;
    const std::vector<std::string> rows{"####", "####", "####"};
    Play(rows);
    Put("Flower", 0, 0);
    Wait(2.5f);
    Reopen(rows, Save());
    Ref<DrawnObject> flower = board->GetCell(0, 0)->m_occupant;
    EXPECT_EQ(flower->m_spawnChargesLeft, 3);
    flower->SetInactivation();
    Wait(3);
    EXPECT_EQ(Count("Seed"), 4);
}

/// Sprouts can be upgraded to flowers for ten gems.
struct Upgrades : Spawners {
    void SetUp() override {
        Spawners::SetUp();
        Merging::Put("Sprout.node", R"({"name": "Sprout", "DrawnObject": {}, "DirectUpgradeObject": {}})");
        Merging::Put("ModalUpgradeConfirm.node",
                     R"({"name": "Question", "UiWidget": {}, "Component_NGUI_UITransition": {}})");
        Kind("Sprout").Strength = 10;
        for (int place = 0; const char* name : {"Sprout", "Flower"}) {
            Kind(name).HasChain = true;
            Kind(name).EnglishChainName = "Garden";
            Kind(name).ChainPosition = ++place;
            Kind(name).ChainObj = DiscoveryChain::AddToChain(&Kind(name));
        }
        Currencies::SetCurrencyAmount(CurrencyID::Premium, 10);
    }
    void Begin() {
        Play({"####", "####"});
        Ref<Node> screen = Node::Create("Screen", board->GetNode());
        screen->AddComponent<UIPanelManager>()->ModalPanel = screen;
        screen->AddComponent<PopupManager>();
    }
    void Agree(Ref<DrawnObject> sprout) {
        sprout->GetComponent<DirectUpgradeObject>()->OnUpgradeClicked();
        RunFrame();
        PopupManager::GetCurrentDefinition()->ConfirmCallback();
        PopupManager::RemoveCurrentOrFromQueue(PopupManager::GetCurrentDefinition());
        RunFrame();
    }
};

TEST_F(Upgrades, GemsArePaidWhenTheUpgradeIsDone) {
    Begin();
    Ref<DrawnObject> first = Put("Sprout", 0, 0), second = Put("Sprout", 3, 1);
    RunFrame();
    Agree(first);
    Agree(second);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 10);
    Wait(DirectUpgradeObject::k_upgradeSeconds + 0.5f);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 0);
    EXPECT_FALSE(first);
    EXPECT_TRUE(second) << "there were no gems left for it";
    EXPECT_EQ(Count("Flower"), 1);
    EXPECT_EQ(BoardFaults(), "");
    second->GetComponent<DirectUpgradeObject>()->OnUpgradeClicked();
    RunFrame();
    EXPECT_TRUE(PopupManager::GetCurrentTransition()) << "the player may have gems by now";
}

TEST_F(Upgrades, AnObjectMergedInTheMeantimeIsNotPaidFor) {
    Begin();
    Ref<DrawnObject> lifted = Put("Sprout", 0, 0), last = Put("Sprout", 3, 1);
    Put("Sprout", 1, 0);
    RunFrame();
    Agree(lifted);
    Wait(DirectUpgradeObject::k_upgradeSeconds - 0.8f);
    Drop(last, 2, 0);
    Wait(2);
    EXPECT_EQ(Count("Flower"), 1);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 10);
}

TEST_F(Upgrades, OneThatEndsWhileTheCampClosesIsNotPaidFor) {
    Begin();
    Ref<DrawnObject> sprout = Put("Sprout", 0, 0);
    RunFrame();
    Agree(sprout);
    Game::S().IsChangingScenes = true;
    Wait(DirectUpgradeObject::k_upgradeSeconds + 0.5f);
    EXPECT_TRUE(sprout);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 10);
}
